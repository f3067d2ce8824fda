import { randomUUID } from 'node:crypto';
import { readdirSync } from 'node:fs';
import {
  AuthenticationDetails,
  CognitoUser,
  CognitoUserAttribute,
  CognitoUserPool,
  type CognitoUserSession,
} from 'amazon-cognito-identity-js';
import { expect, test } from 'vitest';
import { createSpace, signIn, startTestService, tempFolder, visitor } from '../testing/testService';
import { upload } from '../testing/upload';

const EMAIL = 'someone@example.com';
const PASSWORD = 'a long password';
const MINUTE = 60_000;
const failure = (code: string) => expect.objectContaining({ code });

/** The app's identity library, pointed at the test service. */
function createClient(url: string) {
  const stored = new Map<string, string>();
  const Storage = {
    setItem: (name: string, value: string) => void stored.set(name, value),
    getItem: (name: string) => stored.get(name) ?? null,
    removeItem: (name: string) => void stored.delete(name),
    clear: () => stored.clear(),
  };
  const pool = new CognitoUserPool({
    UserPoolId: 'us-east-1_plenoroLc',
    ClientId: 'plenorolocalclient00000001',
    endpoint: `${url}/identity`,
    Storage,
  });
  const newUser = (Username = EMAIL) => new CognitoUser({ Username, Pool: pool, Storage });
  const call = <T>(run: (done: (error: Error | null | undefined, result?: T) => void) => void): Promise<T> =>
    new Promise((resolve, reject) => run((error, result) => (error ? reject(error) : resolve(result as T))));

  return {
    signUp: (username = EMAIL, more: Record<string, string> = {}) => {
      const attributes = Object.entries({ email: EMAIL, ...more });
      const list = attributes.map(([Name, Value]) => new CognitoUserAttribute({ Name, Value }));
      return call((done) => pool.signUp(username, PASSWORD, list, [], done));
    },
    confirm: (code: string) => call((done) => newUser().confirmRegistration(code, false, done)),
    resend: () => call((done) => newUser().resendConfirmationCode(done)),
    withPassword: (password: string) =>
      call<CognitoUserSession>((done) => {
        const user = newUser();
        user.setAuthenticationFlowType('USER_PASSWORD_AUTH');
        const details = new AuthenticationDetails({ Username: EMAIL, Password: password });
        user.authenticateUser(details, { onSuccess: (session) => done(null, session), onFailure: done });
      }),
    /** Submits codes until one is accepted or the attempts run out. */
    withCode: (getCode: (attempt: number) => string | Promise<string>) =>
      call<CognitoUserSession>((done) => {
        const user = newUser();
        let attempt = 0;
        const callbacks = {
          onSuccess: (session: CognitoUserSession) => done(null, session),
          onFailure: done,
          customChallenge: async () => user.sendCustomChallengeAnswer(await getCode(attempt++), callbacks),
        };
        user.initiateAuth(new AuthenticationDetails({ Username: EMAIL }), callbacks);
      }),
    refresh: (session: CognitoUserSession) =>
      call<CognitoUserSession>((done) => newUser().refreshSession(session.getRefreshToken(), done)),
    signOutEverywhere: (session: CognitoUserSession) =>
      call((done) => {
        const user = newUser();
        user.setSignInUserSession(session);
        user.globalSignOut({ onSuccess: () => done(null), onFailure: done });
      }),
    newestCode: async (): Promise<string> => (await (await fetch(`${url}/inbox/state`)).json()).codes[0].code,
  };
}

test('sign-up rejects impersonation', async () => {
  const { url } = await startTestService();
  const app = createClient(url);
  const invalidParameter = failure('InvalidParameterException');
  await expect(app.signUp('another@example.com')).rejects.toEqual(invalidParameter);
  await expect(app.signUp(EMAIL, { sub: randomUUID() })).rejects.toEqual(invalidParameter);
  await expect(app.signUp(EMAIL, { 'cognito:groups': 'Employees' })).rejects.toEqual(invalidParameter);
  await app.signUp(EMAIL, { name: 'Someone' });
});

const wrongCode = (code: string) => (code === '000000' ? '111111' : '000000');
test('sign-up handles wrong, expired and rate-limited codes', async () => {
  let time = Date.now();
  const { url } = await startTestService({ now: () => time });
  const app = createClient(url);
  await app.signUp();
  await expect(app.signUp('another')).rejects.toEqual(failure('UsernameExistsException'));
  await expect(app.withPassword(PASSWORD)).rejects.toEqual(failure('UserNotConfirmedException'));

  const code = await app.newestCode();
  await expect(app.confirm(wrongCode(code))).rejects.toEqual(failure('CodeMismatchException'));
  time += 25 * 60 * MINUTE;
  await expect(app.confirm(code)).rejects.toEqual(failure('ExpiredCodeException'));
  await app.resend();
  const newer = await app.newestCode();
  for (let i = 0; i < 5; i++) await app.confirm(wrongCode(newer)).catch(() => {});
  await expect(app.confirm(newer)).rejects.toEqual(failure('TooManyFailedAttemptsException'));
  const resendRepeatedly = async () => {
    for (let i = 0; i < 20; i++) await app.resend();
  };
  await expect(resendRepeatedly()).rejects.toEqual(failure('LimitExceededException'));
  await app.confirm(await app.newestCode());

  await expect(app.withPassword('something else')).rejects.toEqual(failure('NotAuthorizedException'));
  const session = await app.withPassword(PASSWORD);
  const { data } = await visitor(url, session.getAccessToken().getJwtToken()).graphql('{ me { id email } }');
  expect(data.me).toEqual({ id: session.getIdToken().payload.sub, email: EMAIL });
});

test('sign-in with a one-time code', async () => {
  let time = Date.now();
  const { url } = await startTestService({ now: () => time });
  const app = createClient(url);
  await app.signUp();
  await app.confirm(await app.newestCode());

  const correctCode = app.newestCode;
  let used = '';
  await app.withCode(async (attempt) => {
    used = await correctCode();
    return attempt === 0 ? wrongCode(used) : used;
  });
  // The password may have been set by someone other than the code's recipient.
  await expect(app.withPassword(PASSWORD)).rejects.toEqual(failure('NotAuthorizedException'));
  await expect(app.withCode(async () => wrongCode(await correctCode()))).rejects.toEqual(
    failure('NotAuthorizedException'),
  );
  await expect(
    app.withCode(async () => {
      const code = await correctCode();
      time += 6 * MINUTE;
      return code;
    }),
  ).rejects.toEqual(failure('NotAuthorizedException'));
});

test('expired, revoked and tampered tokens are rejected', async () => {
  let time = Date.now();
  const { url } = await startTestService({ now: () => time });
  const app = createClient(url);
  await app.signUp();
  await app.confirm(await app.newestCode());
  const errorTypeOf = async (token: string) =>
    (await visitor(url, token).graphql('{ me { id } }')).errors?.[0]?.errorType;
  const tokenOf = (session: CognitoUserSession) => session.getAccessToken().getJwtToken();

  const session = await app.withPassword(PASSWORD);
  expect(await errorTypeOf(tokenOf(session))).toBeUndefined();
  const [head, , signature] = tokenOf(session).split('.');
  const claims = Buffer.from(JSON.stringify({ ...session.getAccessToken().payload, sub: 'somebody' }));
  expect(await errorTypeOf([head, claims.toString('base64url'), signature].join('.'))).toBe('AUTHORIZATION');

  time += 61 * MINUTE;
  expect(await errorTypeOf(tokenOf(session))).toBe('AUTHORIZATION');
  const fresh = await app.refresh(session);
  expect(await errorTypeOf(tokenOf(fresh))).toBeUndefined();

  await app.signOutEverywhere(fresh);
  expect(await errorTypeOf(tokenOf(fresh))).toBe('AUTHORIZATION');
  // Sent directly, because the library would retry for many seconds.
  const response = await fetch(`${url}/identity`, {
    method: 'POST',
    headers: { 'X-Amz-Target': 'AWSCognitoIdentityProviderService.InitiateAuth' },
    body: JSON.stringify({
      AuthFlow: 'REFRESH_TOKEN_AUTH',
      AuthParameters: { REFRESH_TOKEN: session.getRefreshToken().getToken() },
    }),
  });
  expect(await response.json()).toMatchObject({ __type: 'NotAuthorizedException' });
});

test('deleting an account removes its data and files', async () => {
  const dataFolder = tempFolder();
  const { url } = await startTestService({ dataFolder });
  const user = await signIn(url, 'leaving');
  const other = await signIn(url, 'staying');
  const sessionID = randomUUID();
  const space = await createSpace(user, { sessionID, privacy: 'PERSONAL' });
  await upload(user, sessionID);
  const input = `id: "${randomUUID()}", target: SPACE, objectID: "${space}"`;
  await other.graphql(`mutation { likeCreate(input: { ${input} }) { id } }`);
  await other.graphql(`mutation { commentCreate(input: { ${input}, text: "@leaving" }) { id } }`);

  expect((await user.graphql('mutation { harakiri(input: { feedback: "" }) }')).data).toEqual({
    harakiri: true,
  });
  expect((await user.graphql('{ me { id } }')).errors?.[0]?.errorType).toBe('AUTHORIZATION');
  const { data } = await other.graphql(`{ getUsers(filters: { ids: ["${user.id}"] }) { totalCount } }`);
  expect(data.getUsers.totalCount).toBe(0);
  expect(readdirSync(`${dataFolder}/objects/video_upload`)).toEqual([]);
  expect((await signIn(url, 'leaving')).id).not.toBe(user.id);
});
