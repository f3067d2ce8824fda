import { SecretRecord } from '../secureStore/SecretRecord';
import type { Google } from './types';

interface SignedIn {
  accessToken: string;
  refreshToken: string;
  /** Seconds. */
  expiresIn: number;
}

const MARGIN_MS = 60_000;
const CLOSED_CHECK_MS = 300;

const tokens = new SecretRecord('google-', ['access', 'refresh', 'endsAt']);
let page = '';
let renewal: Promise<string | undefined> | undefined;

const keep = ({ accessToken, refreshToken, expiresIn }: SignedIn) =>
  tokens.write({
    access: accessToken,
    refresh: refreshToken,
    endsAt: String(Date.now() + expiresIn * 1000),
  });

const send = (operation: string, refreshToken: string) =>
  fetch(`${page}/${operation}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ refreshToken }),
  });

async function renew(refreshToken: string): Promise<string | undefined> {
  const reply = await send('refresh', refreshToken);
  if (reply.status === 403) {
    await tokens.remove();
    return undefined;
  }
  if (!reply.ok) throw new Error(`The token could not be renewed (${reply.status}).`);
  const fresh: SignedIn = await reply.json();
  const isSignedOut = !(await tokens.read());
  if (isSignedOut) return undefined;
  await keep(fresh);
  return fresh.accessToken;
}

/** Opens the sign-in popup; undefined if the user closes it. */
function ask(): Promise<SignedIn | undefined> {
  const address = `${page}?origin=${encodeURIComponent(location.origin)}`;
  const popup = window.open(address, 'google-sign-in', 'width=440,height=640');
  if (!popup) return Promise.reject(new Error('The browser did not open the sign-in window.'));
  return new Promise((resolve) => {
    const end = (result?: SignedIn) => {
      clearInterval(watch);
      removeEventListener('message', listen);
      resolve(result);
    };
    const listen = (event: MessageEvent) => {
      const isAnswer = event.origin === new URL(page).origin && event.source === popup;
      if (isAnswer && event.data?.type === 'google-sign-in') end(event.data);
    };
    const watch = setInterval(() => {
      // The response may arrive after the popup closes.
      if (popup.closed) setTimeout(end, CLOSED_CHECK_MS);
    }, CLOSED_CHECK_MS);
    addEventListener('message', listen);
  });
}

export const google: Google = {
  isAvailable: true,

  async configure({ url }) {
    page = url;
  },

  async signIn() {
    const signedIn = await ask();
    if (signedIn) await keep(signedIn);
    return signedIn !== undefined;
  },

  async token() {
    const kept = await tokens.read();
    if (!kept || Number(kept.endsAt) - MARGIN_MS > Date.now()) return kept?.access;
    renewal ??= renew(kept.refresh).finally(() => {
      renewal = undefined;
    });
    return renewal;
  },

  async revoke() {
    const kept = await tokens.read();
    await tokens.remove();
    // Sign-out does not wait for revocation. Offline, the tokens simply expire.
    if (kept) send('revoke', kept.refresh).catch(() => {});
  },
};
