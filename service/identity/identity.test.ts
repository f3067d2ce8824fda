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
import { createSpace, newFolder, signIn, startTestService, visitor } from '../testing/testService';
import { upload } from '../testing/upload';

const EMAIL = 'someone@example.com';
const PASSWORD = 'a long password';
const MINUTE = 60_000;
const failure = (code: string) => expect.objectContaining({ code });

/** The app's side: the identity library, with its address set to the service. */
function open(url: string) {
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
  const user = (Username = EMAIL) => new CognitoUser({ Username, Pool: pool, Storage });
  const call = <T>(run: (done: (error: Error | null | undefined, result?: T) => void) => void): Promise<T> =>
    new Promise((resolve, reject) => run((error, result) => (error ? reject(error) : resolve(result as T))));

  return {
    signUp: (username = EMAIL, more: Record<string, string> = {}) => {
      const attributes = Object.entries({ email: EMAIL, ...more });
      const list = attributes.map(([Name, Value]) => new CognitoUserAttribute({ Name, Value }));
      return call((done) => pool.signUp(username, PASSWORD, list, [], done));
    },
    confirm: (code: string) => call((done) => user().confirmRegistration(code, false, done)),
    resend: () => call((done) => user().resendConfirmationCode(done)),
    withPassword: (password: string) =>
      call<CognitoUserSession>((done) => {
        const person = user();
        person.setAuthenticationFlowType('USER_PASSWORD_AUTH');
        const details = new AuthenticationDetails({ Username: EMAIL, Password: password });
        person.authenticateUser(details, { onSuccess: (session) => done(null, session), onFailure: done });
      }),
    /** Answers with one code after the other until one is right or the service has had enough. */
    withCode: (answers: (asked: number) => string | Promise<string>) =>
      call<CognitoUserSession>((done) => {
        const person = user();
        let asked = 0;
        const callbacks = {
          onSuccess: (session: CognitoUserSession) => done(null, session),
          onFailure: done,
          customChallenge: async () => person.sendCustomChallengeAnswer(await answers(asked++), callbacks),
        };
        person.initiateAuth(new AuthenticationDetails({ Username: EMAIL }), callbacks);
      }),
    refresh: (session: CognitoUserSession) =>
      call<CognitoUserSession>((done) => user().refreshSession(session.getRefreshToken(), done)),
    signOutEverywhere: (session: CognitoUserSession) =>
      call((done) => {
        const person = user();
        person.setSignInUserSession(session);
        person.globalSignOut({ onSuccess: () => done(null), onFailure: done });
      }),
    newestCode: async (): Promise<string> => (await (await fetch(`${url}/inbox/state`)).json()).codes[0].code,
  };
}

test('nobody signs up as somebody else', async () => {
  const { url } = await startTestService();
  const app = open(url);
  const refused = failure('InvalidParameterException');
  await expect(app.signUp('another@example.com')).rejects.toEqual(refused);
  await expect(app.signUp(EMAIL, { sub: randomUUID() })).rejects.toEqual(refused);
  await expect(app.signUp(EMAIL, { 'cognito:groups': 'Employees' })).rejects.toEqual(refused);
  await app.signUp(EMAIL, { name: 'Someone' });
});

const wrong = (code: string) => (code === '000000' ? '111111' : '000000');
test('sign-up, with a code that is wrong, too late or used', async () => {
  let time = Date.now();
  const { url } = await startTestService({ now: () => time });
  const app = open(url);
  await app.signUp();
  await expect(app.signUp('another')).rejects.toEqual(failure('UsernameExistsException'));
  await expect(app.withPassword(PASSWORD)).rejects.toEqual(failure('UserNotConfirmedException'));

  const code = await app.newestCode();
  await expect(app.confirm(wrong(code))).rejects.toEqual(failure('CodeMismatchException'));
  time += 25 * 60 * MINUTE;
  await expect(app.confirm(code)).rejects.toEqual(failure('ExpiredCodeException'));
  await app.resend();
  const newer = await app.newestCode();
  for (let i = 0; i < 5; i++) await app.confirm(wrong(newer)).catch(() => {});
  await expect(app.confirm(newer)).rejects.toEqual(failure('TooManyFailedAttemptsException'));
  const asking = async () => {
    for (let i = 0; i < 20; i++) await app.resend();
  };
  await expect(asking()).rejects.toEqual(failure('LimitExceededException'));
  await app.confirm(await app.newestCode());

  await expect(app.withPassword('something else')).rejects.toEqual(failure('NotAuthorizedException'));
  const session = await app.withPassword(PASSWORD);
  const { data } = await visitor(url, session.getAccessToken().getJwtToken()).ask('{ me { id email } }');
  expect(data.me).toEqual({ id: session.getIdToken().payload.sub, email: EMAIL });
});

test('sign-in with a one-time code', async () => {
  let time = Date.now();
  const { url } = await startTestService({ now: () => time });
  const app = open(url);
  await app.signUp();
  await app.confirm(await app.newestCode());

  const right = app.newestCode;
  let used = '';
  await app.withCode(async (asked) => {
    used = await right();
    return asked === 0 ? wrong(used) : used;
  });
  // Whoever set the password need not be the one who receives the codes.
  await expect(app.withPassword(PASSWORD)).rejects.toEqual(failure('NotAuthorizedException'));
  await expect(app.withCode(async () => wrong(await right()))).rejects.toEqual(
    failure('NotAuthorizedException'),
  );
  await expect(
    app.withCode(async () => {
      const code = await right();
      time += 6 * MINUTE;
      return code;
    }),
  ).rejects.toEqual(failure('NotAuthorizedException'));
});

test('a token is good until it is old, its person has signed out, or it is changed', async () => {
  let time = Date.now();
  const { url } = await startTestService({ now: () => time });
  const app = open(url);
  await app.signUp();
  await app.confirm(await app.newestCode());
  const refusalOf = async (token: string) =>
    (await visitor(url, token).ask('{ me { id } }')).errors?.[0]?.errorType;
  const tokenOf = (session: CognitoUserSession) => session.getAccessToken().getJwtToken();

  const session = await app.withPassword(PASSWORD);
  expect(await refusalOf(tokenOf(session))).toBeUndefined();
  const [head, , signature] = tokenOf(session).split('.');
  const claims = Buffer.from(JSON.stringify({ ...session.getAccessToken().payload, sub: 'somebody' }));
  expect(await refusalOf([head, claims.toString('base64url'), signature].join('.'))).toBe('AUTHORIZATION');

  time += 61 * MINUTE;
  expect(await refusalOf(tokenOf(session))).toBe('AUTHORIZATION');
  const fresh = await app.refresh(session);
  expect(await refusalOf(tokenOf(fresh))).toBeUndefined();

  await app.signOutEverywhere(fresh);
  expect(await refusalOf(tokenOf(fresh))).toBe('AUTHORIZATION');
  // Asked by hand, as the library would ask again for many seconds.
  const answer = await fetch(`${url}/identity`, {
    method: 'POST',
    headers: { 'X-Amz-Target': 'AWSCognitoIdentityProviderService.InitiateAuth' },
    body: JSON.stringify({
      AuthFlow: 'REFRESH_TOKEN_AUTH',
      AuthParameters: { REFRESH_TOKEN: session.getRefreshToken().getToken() },
    }),
  });
  expect(await answer.json()).toMatchObject({ __type: 'NotAuthorizedException' });
});

test('a person who leaves takes everything with them', async () => {
  const dataFolder = newFolder();
  const { url } = await startTestService({ dataFolder });
  const person = await signIn(url, 'leaving');
  const other = await signIn(url, 'staying');
  const sessionID = randomUUID();
  const space = await createSpace(person, { sessionID, privacy: 'PERSONAL' });
  await upload(person, sessionID);
  const input = `id: "${randomUUID()}", target: SPACE, objectID: "${space}"`;
  await other.ask(`mutation { likeCreate(input: { ${input} }) { id } }`);
  await other.ask(`mutation { commentCreate(input: { ${input}, text: "@leaving" }) { id } }`);

  expect((await person.ask('mutation { harakiri(input: { feedback: "" }) }')).data).toEqual({
    harakiri: true,
  });
  expect((await person.ask('{ me { id } }')).errors?.[0]?.errorType).toBe('AUTHORIZATION');
  const { data } = await other.ask(`{ getUsers(filters: { ids: ["${person.id}"] }) { totalCount } }`);
  expect(data.getUsers.totalCount).toBe(0);
  expect(readdirSync(`${dataFolder}/objects/video_upload`)).toEqual([]);
  expect((await signIn(url, 'leaving')).id).not.toBe(person.id);
});
