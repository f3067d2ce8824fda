// Imports only the library's HTTP client: the rest handles user-chosen passwords, slows startup and needs native
// code.
import Client from 'amazon-cognito-identity-js/lib/Client';
import { SecretRecord } from '../secureStore/SecretRecord';
import { IdentityFailure } from './IdentityFailure';
import { readClaims } from './readClaims';
import type { Identity, IdentityConfig } from './types';

interface SignInReply {
  ChallengeName?: string;
  ChallengeParameters?: { USERNAME?: string };
  Session?: string;
  AuthenticationResult?: { AccessToken: string; IdToken: string; RefreshToken?: string };
}

const MARGIN_S = 60;
const nowInSeconds = () => Math.floor(Date.now() / 1000);

const tokens = new SecretRecord('identity-', ['access', 'id', 'refresh', 'clockDrift']);
/** The pending sign-in challenge, persisted across restarts. */
const challenge = new SecretRecord('challenge-', ['username', 'session']);
type Tokens = NonNullable<Awaited<ReturnType<typeof tokens.read>>>;

let client: Client | undefined;
let clientID = '';
let renewal: Promise<Tokens | undefined> | undefined;

const call = <Reply>(operation: string, input: object): Promise<Reply> =>
  new Promise((resolve, reject) => {
    if (!client) throw new Error('The identity service has not been configured.');
    client.request(operation, { ClientId: clientID, ...input }, (error, reply) =>
      error ? reject(IdentityFailure.from(error)) : resolve(reply as Reply),
    );
  });

async function keep({ AuthenticationResult: result }: SignInReply, refresh = ''): Promise<Tokens> {
  if (!result)
    throw new IdentityFailure('other', 'The identity service asks for a step that the app does not know.');
  const issuedAt = Number(readClaims(result.AccessToken).iat);
  const kept = {
    access: result.AccessToken,
    id: result.IdToken,
    refresh: result.RefreshToken ?? refresh,
    clockDrift: String(nowInSeconds() - issuedAt),
  };
  await tokens.write(kept);
  return kept;
}

/** Checks expiry in service time, because the device clock may be wrong. */
const isGood = ({ access, clockDrift }: Tokens): boolean =>
  Number(readClaims(access).exp) - MARGIN_S > nowInSeconds() - Number(clockDrift);

async function renew({ refresh }: Tokens): Promise<Tokens | undefined> {
  try {
    const AuthParameters = { REFRESH_TOKEN: refresh };
    const reply = await call<SignInReply>('InitiateAuth', { AuthFlow: 'REFRESH_TOKEN_AUTH', AuthParameters });
    const isSignedOut = !(await tokens.read());
    return isSignedOut ? undefined : await keep(reply, refresh);
  } catch (error) {
    if (!(error instanceof IdentityFailure) || !['refused', 'expired'].includes(error.kind)) throw error;
    await tokens.remove();
    return undefined;
  }
}

export const identity: Identity = {
  configure({ region, userPoolWebClientId, endpoint }: IdentityConfig) {
    client = new Client(region, endpoint);
    clientID = userPoolWebClientId;
  },

  async signUp({ username, password, email, phone }) {
    const attributes = Object.entries({ email, phone_number: phone }).filter(([, value]) => value);
    await call('SignUp', {
      Username: username,
      Password: password,
      UserAttributes: attributes.map(([Name, Value]) => ({ Name, Value })),
    });
  },

  async confirm(username, code) {
    await call('ConfirmSignUp', { Username: username, ConfirmationCode: code });
  },

  async resend(username) {
    await call('ResendConfirmationCode', { Username: username });
  },

  async signIn(username, password) {
    const reply = await call<SignInReply>('InitiateAuth', {
      AuthFlow: password ? 'USER_PASSWORD_AUTH' : 'CUSTOM_AUTH',
      AuthParameters: { USERNAME: username, ...(password && { PASSWORD: password }) },
    });
    if (reply.ChallengeName === 'CUSTOM_CHALLENGE') {
      await challenge.write({
        username: reply.ChallengeParameters?.USERNAME ?? username,
        session: reply.Session ?? '',
      });
      return 'challenge';
    }
    await keep(reply);
    return 'signedIn';
  },

  async answer(code) {
    const asked = await challenge.read();
    if (!asked) throw new IdentityFailure('expired', 'No code has been sent.');
    const reply = await call<SignInReply>('RespondToAuthChallenge', {
      ChallengeName: 'CUSTOM_CHALLENGE',
      ChallengeResponses: { USERNAME: asked.username, ANSWER: code },
      Session: asked.session,
    });
    // A repeated challenge means the code was wrong and can be retried.
    if (reply.ChallengeName === 'CUSTOM_CHALLENGE') {
      await challenge.write({ ...asked, session: reply.Session ?? '' });
      throw new IdentityFailure('wrongCode', 'The code is wrong.');
    }
    await challenge.remove();
    await keep(reply);
  },

  async current() {
    const kept = await tokens.read();
    if (!kept) return undefined;
    const claims = readClaims(kept.id);
    const { sub, email, phone_number } = claims as { sub: string; email?: string; phone_number?: string };
    return {
      attributes: { sub, email, phone_number },
      groups: (claims['cognito:groups'] as string[] | undefined) ?? [],
    };
  },

  async token() {
    const kept = await tokens.read();
    if (!kept || isGood(kept)) return kept?.access;
    renewal ??= renew(kept).finally(() => {
      renewal = undefined;
    });
    return (await renewal)?.access;
  },

  async signOut() {
    const kept = await tokens.read();
    await Promise.all([tokens.remove(), challenge.remove()]);
    // Sign-out does not wait for revocation. Offline, the tokens simply expire.
    if (kept) call('RevokeToken', { Token: kept.refresh }).catch(() => {});
  },
};
