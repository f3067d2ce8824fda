import { SecretGroup } from '../secureStore/SecretGroup';
import { withTimeout } from '../withTimeout';
import type { Google } from './types';

interface TokenResponse {
  accessToken: string;
  refreshToken: string;
  /** Seconds. */
  expiresIn: number;
}

const TIMEOUT_MS = 15_000;
const MARGIN_MS = 60_000;
const CLOSED_CHECK_MS = 300;

const tokens = new SecretGroup('google-', ['access', 'refresh', 'endsAt']);
let baseUrl = '';
let pendingRefresh: Promise<string | undefined> | undefined;
/** When the token was last found valid. If the clock has been set back since, `endsAt` is wrong. */
let lastValidAt = 0;

async function saveTokens({ accessToken, refreshToken, expiresIn }: TokenResponse): Promise<void> {
  await tokens.write({
    access: accessToken,
    refresh: refreshToken,
    endsAt: String(Date.now() + expiresIn * 1000),
  });
  lastValidAt = 0;
}

const send = (operation: string, refreshToken: string) =>
  fetch(`${baseUrl}/${operation}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ refreshToken }),
  });

/** Resolves to undefined if the service refuses. */
async function requestTokens(refreshToken: string): Promise<TokenResponse | undefined> {
  const response = await send('refresh', refreshToken);
  const { ok, status } = response;
  // Anything but JSON comes from a proxy on the way.
  const body: TokenResponse = await response.json();
  if (status >= 500 || status === 429) throw new Error(`The token could not be renewed (${status}).`);
  return ok ? body : undefined;
}

async function refresh(refreshToken: string): Promise<string | undefined> {
  const fresh = await withTimeout(requestTokens(refreshToken), TIMEOUT_MS);
  // The user may have signed out meanwhile, or in again.
  const stored = await tokens.read();
  if (stored?.refresh !== refreshToken) return stored?.access;
  await (fresh ? saveTokens(fresh) : tokens.remove());
  return fresh?.accessToken;
}

/** Opens the sign-in popup; undefined if the user closes it. */
function openPopup(): Promise<TokenResponse | undefined> {
  const url = `${baseUrl}?origin=${encodeURIComponent(location.origin)}`;
  const popup = window.open(url, 'google-sign-in', 'width=440,height=640');
  if (!popup) return Promise.reject(new Error('The browser did not open the sign-in window.'));
  return new Promise((resolve) => {
    const end = (result?: TokenResponse) => {
      clearInterval(closedTimer);
      removeEventListener('message', onMessage);
      resolve(result);
    };
    const onMessage = (event: MessageEvent) => {
      const isFromPopup = event.origin === new URL(baseUrl).origin && event.source === popup;
      if (isFromPopup && event.data?.type === 'google-sign-in') end(event.data);
    };
    const closedTimer = setInterval(() => {
      // The response may arrive after the popup closes.
      if (popup.closed) setTimeout(end, CLOSED_CHECK_MS);
    }, CLOSED_CHECK_MS);
    addEventListener('message', onMessage);
  });
}

export const google: Google = {
  isAvailable: true,

  async configure({ url }) {
    baseUrl = url;
  },

  async signIn() {
    const signedIn = await openPopup();
    if (signedIn) await saveTokens(signedIn);
    return signedIn !== undefined;
  },

  async token(rejected) {
    const stored = await tokens.read();
    const now = Date.now();
    const isValid =
      stored?.access !== rejected &&
      now > lastValidAt - MARGIN_MS &&
      now < Number(stored?.endsAt) - MARGIN_MS;
    if (isValid) lastValidAt = now;
    if (!stored || isValid) return stored?.access;
    pendingRefresh ??= refresh(stored.refresh).finally(() => {
      pendingRefresh = undefined;
    });
    return pendingRefresh;
  },

  async revoke() {
    const stored = await tokens.read().catch(() => undefined);
    await tokens.remove();
    // Sign-out does not wait for revocation. Offline, the tokens simply expire.
    if (stored) send('revoke', stored.refresh).catch(() => {});
  },
};
