import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import { request as httpRequest, type IncomingMessage } from 'node:http';
import {
  AuthenticationDetails,
  CognitoUser,
  CognitoUserAttribute,
  CognitoUserPool,
  type CognitoUserSession,
} from 'amazon-cognito-identity-js';
import { expect, test } from 'vitest';
import { Store } from '../store/Store';
import {
  createSpace,
  onCleanup,
  signIn,
  signInByEmail,
  startTestService,
  tempFolder,
  visitor,
} from '../testing/testService';
import { upload } from '../testing/upload';

const EMAIL = 'someone@example.com';
const PASSWORD = 'a long password';
const MINUTE = 60_000;
const failure = (code: string) => expect.objectContaining({ code });

/** Sends one request directly: the library keeps the session of a challenge to itself and retries for many seconds. */
async function request(url: string, operation: string, input: object) {
  const response = await fetch(`${url}/identity`, {
    method: 'POST',
    headers: { 'X-Amz-Target': `AWSCognitoIdentityProviderService.${operation}` },
    body: JSON.stringify(input),
  });
  return response.json();
}

/** Cognito's own client library, pointed at the test service. */
function createClient(url: string, password = PASSWORD) {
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
      return call((done) => pool.signUp(username, password, list, [], done));
    },
    confirm: (code: string) => call((done) => newUser().confirmRegistration(code, false, done)),
    resend: () => call((done) => newUser().resendConfirmationCode(done)),
    withPassword: () =>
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
  await expect(app.withPassword()).rejects.toEqual(failure('UserNotConfirmedException'));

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

  await expect(createClient(url, 'something else').withPassword()).rejects.toEqual(
    failure('NotAuthorizedException'),
  );
  const session = await app.withPassword();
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
  await app.withCode(async (attempt) => (attempt === 0 ? wrongCode(await correctCode()) : correctCode()));
  // The password may have been set by someone other than the code's recipient.
  await expect(app.withPassword()).rejects.toEqual(failure('NotAuthorizedException'));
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

test('a stranger who signed up with an address first never gets into its account', async () => {
  const { url } = await startTestService();
  const [owner, stranger] = [createClient(url), createClient(url, "a stranger's password")];
  const getLogInCode = () =>
    request(url, 'InitiateAuth', { AuthFlow: 'CUSTOM_AUTH', AuthParameters: { USERNAME: EMAIL } });

  for (const claimAddress of [() => owner.signUp().catch(({ code }) => code), getLogInCode]) {
    await stranger.signUp();
    await claimAddress();
    // The password is gone for good, whoever signs up next.
    await expect(stranger.signUp()).rejects.toEqual(failure('UsernameExistsException'));
    await owner.resend();
    await owner.confirm(await owner.newestCode());
    await expect(stranger.withPassword()).rejects.toEqual(failure('NotAuthorizedException'));

    const { Session } = await getLogInCode();
    const ChallengeResponses = { USERNAME: EMAIL, ANSWER: await owner.newestCode() };
    const answer = { ChallengeName: 'CUSTOM_CHALLENGE', ChallengeResponses, Session };
    const { AuthenticationResult } = await request(url, 'RespondToAuthChallenge', answer);
    // The code cannot be used again.
    expect(await request(url, 'RespondToAuthChallenge', answer)).toMatchObject({
      __type: 'NotAuthorizedException',
    });
    await request(url, 'DeleteUser', { AccessToken: AuthenticationResult.AccessToken });
  }

  // A newcomer needs a single code, even after repeating the sign-up and requesting another code.
  await owner.signUp();
  await expect(owner.signUp()).rejects.toEqual(failure('UsernameExistsException'));
  await owner.resend();
  await owner.confirm(await owner.newestCode());
  await owner.withPassword();
});

test("a stranger's password is void once the owner of the address has come with Google", async () => {
  const { url } = await startTestService();
  const stranger = createClient(url);
  await stranger.signUp();
  await signInByEmail(url, EMAIL);
  await expect(stranger.withPassword()).rejects.toEqual(failure('NotAuthorizedException'));
});

test('files are served while many passwords are checked', async () => {
  const { url } = await startTestService();
  await createClient(url).signUp();
  let checked = 0;
  const AuthParameters = { USERNAME: EMAIL, PASSWORD: 'a guess' };
  const attempts = Array.from({ length: 40 }, async () => {
    await request(url, 'InitiateAuth', { AuthFlow: 'USER_PASSWORD_AUTH', AuthParameters });
    checked++;
  });
  await Promise.race(attempts);
  await (await fetch(`${url}/static/share/banner.jpg`)).arrayBuffer();
  expect(checked).toBeLessThan(20);
  await Promise.all(attempts);
});

test('an address that got no code neither blocks a sign-up nor finds an account', async () => {
  const { url } = await startTestService();
  const app = createClient(url);
  const phone_number = '+14155550123';
  await app.signUp(EMAIL, { phone_number });
  await app.confirm(await app.newestCode());
  const logIn = { AuthFlow: 'CUSTOM_AUTH', AuthParameters: { USERNAME: phone_number } };
  expect(await request(url, 'InitiateAuth', logIn)).toMatchObject({ __type: 'UserNotFoundException' });

  await app.signUp(phone_number, { phone_number });
  const { codes } = await (await fetch(`${url}/inbox/state`)).json();
  expect(codes[0].sentTo).toBe(phone_number);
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

  const session = await app.withPassword();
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
  const refresh = {
    AuthFlow: 'REFRESH_TOKEN_AUTH',
    AuthParameters: { REFRESH_TOKEN: session.getRefreshToken().getToken() },
  };
  expect(await request(url, 'InitiateAuth', refresh)).toMatchObject({ __type: 'NotAuthorizedException' });
});

test('a session ends only after 30 days without use', async () => {
  let time = Date.now();
  const { url } = await startTestService({ now: () => time });
  const post = (path: string, body: object) =>
    fetch(`${url}/identity/google${path}`, { method: 'POST', body: JSON.stringify(body) });
  const { refreshToken } = await (await post('', { email: EMAIL })).json();
  const statuses: number[] = [];
  for (const days of [20, 20, 25, 31]) {
    time += days * 24 * 60 * MINUTE;
    statuses.push((await post('/refresh', { refreshToken })).status);
  }
  expect(statuses).toEqual([200, 200, 200, 403]);
});

test('files outlive a deletion that cannot be committed', async () => {
  const dataFolder = tempFolder();
  const { url } = await startTestService({ dataFolder });
  const user = await signIn(url, 'leaving');
  const [noteID, mediaID] = [randomUUID(), randomUUID()];
  const { data } = await user.graphql(
    'mutation($input: SpatialNoteInput!) { createSpatialNote(input: $input) { media { uploadUrl downloadUrl } } }',
    { input: { id: noteID, spaceID: await createSpace(user), media: [{ id: mediaID }] } },
  );
  const [image] = data.createSpatialNote.media;
  await fetch(image.uploadUrl, { method: 'PUT', body: 'data:,' });
  const photo = JSON.stringify({ type: 'base64', asset: '/9j/AAAA' });
  const asset = await (await user.fetch('/api/assets', { method: 'POST', body: photo })).json();

  const store = new Store(dataFolder);
  onCleanup(() => store.close());
  store.run(`CREATE TABLE blocker (userID REFERENCES users DEFERRABLE INITIALLY DEFERRED,
    noteID REFERENCES notes DEFERRABLE INITIALLY DEFERRED)`);
  store.run('INSERT INTO blocker VALUES (:userID, :noteID)', { userID: user.id, noteID });
  for (const mutation of [`deleteSpatialNote(id: "${noteID}")`, 'harakiri']) {
    expect((await user.graphql(`mutation { ${mutation} }`)).errors, mutation).toHaveLength(1);
  }
  const files = [image.downloadUrl, asset.s3_key];
  const statuses = () => Promise.all(files.map(async (file) => (await fetch(file)).status));
  expect(await statuses()).toEqual([200, 200]);
  store.run('DROP TABLE blocker');
  await user.graphql('mutation { harakiri }');
  expect(await statuses()).toEqual([404, 404]);
});

test('nothing is kept of a body that ends after its account was deleted', async () => {
  const dataFolder = tempFolder();
  const { url } = await startTestService({ dataFolder });
  const user = await signIn(url, 'leaving');
  const sessionID = randomUUID();
  const spaceID = await createSpace(user, { sessionID });
  const key = `video_upload/${sessionID}/video.mp4`;
  const permission = await user.fetch('/api/uploads', { method: 'POST', body: JSON.stringify({ key }) });
  const { data } = await user.graphql(
    'mutation($input: SpatialNoteInput!) { createSpatialNote(input: $input) { media { uploadUrl } } }',
    { input: { id: randomUUID(), spaceID, media: [{ id: randomUUID() }] } },
  );
  const scene = `${url}/api/layers/composer/blobs/space_${spaceID}_composer`;
  const bodies: Array<[method: string, to: string, body: string]> = [
    ['PUT', (await permission.json()).url, 'a video'],
    ['POST', `${url}/api/assets`, JSON.stringify({ type: 'base64', asset: '/9j/AAAA' })],
    ['PUT', data.createSpatialNote.media[0].uploadUrl, 'data:,'],
    ['PUT', scene, '[]'],
    ['PUT', scene, '[]'.padEnd(2e6)],
  ];
  const uploads = await Promise.all(
    bodies.map(async ([method, to, body]) => {
      const headers = { Authorization: user.token, Expect: '100-continue', 'Content-Length': body.length };
      const upload = httpRequest(to, { method, headers });
      await once(upload, 'continue');
      return { upload, body };
    }),
  );
  await user.graphql('mutation { harakiri }');
  const responses = uploads.map(async ({ upload, body }) => {
    upload.end(body);
    const [response] = (await once(upload, 'response')) as [IncomingMessage];
    return response.resume().statusCode;
  });
  expect(await Promise.all(responses)).toEqual([403, 403, 404, 403, 403]);
  const files = readdirSync(`${dataFolder}/objects`, { recursive: true, withFileTypes: true });
  expect(files.filter((file) => file.isFile())).toEqual([]);
});

test('deleting an account removes its data and files', async () => {
  const dataFolder = tempFolder();
  const { url } = await startTestService({ dataFolder });
  const user = await signIn(url, 'leaving');
  const other = await signIn(url, 'staying');
  const sessionID = randomUUID();
  const space = await createSpace(user, { sessionID, privacy: 'PERSONAL' });
  await upload(user, sessionID);
  const input = () => `id: "${randomUUID()}", target: SPACE, objectID: "${space}"`;
  await other.graphql(`mutation { likeCreate(input: { ${input()} }) { id } }`);
  await other.graphql(`mutation { commentCreate(input: { ${input()}, text: "@leaving" }) { id } }`);

  expect((await user.graphql('mutation { harakiri(input: { feedback: "" }) }')).data).toEqual({
    harakiri: true,
  });
  expect((await user.graphql('{ me { id } }')).errors?.[0]?.errorType).toBe('AUTHORIZATION');
  const { data } = await other.graphql(`{ getUsers(filters: { ids: ["${user.id}"] }) { totalCount } }`);
  expect(data.getUsers.totalCount).toBe(0);
  expect(readdirSync(`${dataFolder}/objects/video_upload`)).toEqual([]);
  expect((await signIn(url, 'leaving')).id).not.toBe(user.id);
});
