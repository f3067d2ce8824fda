import { expect, test, vi } from 'vitest';
import { TokenSource } from '#/app/contexts/TokenManager';
import { identity } from '#/platform/identity';
import { IdentityFailure } from '#/platform/identity/IdentityFailure';
import { secureStore } from '#/platform/secureStore';
import { store } from '#/platform/store';
import { replace } from '#/platform/testing/replace';
import { signUpDraft } from '../signUp/signUpDraft';
import { SessionOwner } from './SessionOwner';

const ME = {
  __typename: 'User',
  id: 'u1',
  username: 'someone',
  profileUrl: '/someone.jpg',
  createdAt: '2026-01-01T00:00:00Z',
  firstName: null,
  lastName: null,
  phoneNumber: null,
  email: null,
  bio: null,
  mySubscriptionID: null,
  marketingOptIn: null,
  city: null,
  birthday: null,
  announcementAcknowledgedDate: null,
  followers: { __typename: 'UserConnection', totalCount: 0, edges: [] },
  following: { __typename: 'UserConnection', totalCount: 0, edges: [] },
};
const PERSON = { attributes: { sub: 'u1' }, groups: ['Employees'] };

const reply =
  (body: object, status = 200) =>
  () =>
    new Response(JSON.stringify(body), { status, headers: { 'Content-Type': 'application/json' } });
const me = (changes = {}) => reply({ data: { me: { ...ME, ...changes } } });
const refusal = reply({ data: null, errors: [{ message: 'No', errorType: 'AUTHORIZATION' }] });
const unreachable = () => {
  throw new Error('OFFLINE_MODE');
};

interface Start {
  token?: () => Promise<string | undefined>;
  replies?: Array<() => Response>;
}

/** Starts a session with a stored token and canned service responses. */
async function start({ token = async () => 'token', replies = [] }: Start) {
  await store.set('TOKEN_PROVIDER', 'COGNITO');
  const requests: Array<string | null> = [];
  vi.stubGlobal('fetch', async (_: string, { headers }: RequestInit) => {
    requests.push(new Headers(headers).get('Authorization'));
    return replies[Math.min(requests.length, replies.length) - 1]?.();
  });
  replace(identity, { token, current: async () => PERSON, signOut: async () => {} });
  const tokenManager = new TokenSource();
  const providers = {
    COGNITO: { token, revoke: identity.signOut },
    GOOGLE: { token, revoke: identity.signOut },
  };
  tokenManager.configure({ storage: store, providers });
  const reports: unknown[][] = [];
  const session = new SessionOwner({
    graphqlUrl: 'http://service/graphql',
    publicGraphqlUrl: 'http://service/graphql',
    publicApiKey: 'ABC',
    tokenManager,
    onAuthUpdate: (user, groups, person) => reports.push([user?.id, [...groups], person?.attributes.sub]),
    logEvent: () => {},
  });
  await session.start();
  return { session, reports, requests };
}

const nobody = [undefined, [], undefined];
const unknown = [undefined, ['Employees'], 'u1'];
const known = ['u1', ['Employees'], 'u1'];
const flags = { isLoggedIn: false, isInSignUpFlow: false, userMissingInfo: false, failed: false };

test.each<[string, Start, unknown[], Partial<typeof flags>, number]>([
  ['no token', { token: async () => undefined }, nobody, {}, 0],
  ['a good token', { replies: [me()] }, known, { isLoggedIn: true }, 1],
  [
    'a person who never finished signing up',
    { replies: [me({ profileUrl: null })] },
    known,
    { isLoggedIn: true, isInSignUpFlow: true, userMissingInfo: true },
    1,
  ],
  ['a token refused by the API', { replies: [refusal] }, nobody, {}, 1],
  ['a token refused twice on its way', { replies: [reply({}, 403)] }, nobody, {}, 2],
  ['a token refused once', { replies: [reply({}, 401), me()] }, known, { isLoggedIn: true }, 2],
  ['a service out of reach', { replies: [unreachable] }, unknown, { failed: true }, 1],
  [
    'a token that cannot be renewed without a network',
    { token: () => Promise.reject(new IdentityFailure('network', 'Network error')) },
    unknown,
    { failed: true },
    0,
  ],
])("starts with %s", async (_, given, report, expected, count) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { session, reports, requests } = await start(given);
  const { isLoggedIn, isInSignUpFlow, userMissingInfo, fetchUserError } = session.getState();
  expect({ isLoggedIn, isInSignUpFlow, userMissingInfo, failed: !!fetchUserError }).toEqual({
    ...flags,
    ...expected,
  });
  expect(reports).toEqual([report]);
  expect(requests).toEqual(Array(count).fill('token'));
  // Only a rejected token signs the user out; a network failure must not.
  expect(await store.get('TOKEN_PROVIDER')).toBe(report === nobody && count ? undefined : 'COGNITO');
});

test("logging out clears the tokens and the cache", async () => {
  const { session, reports } = await start({ replies: [me()] });
  const { client } = session.getState();
  expect(client.cache.extract()).toHaveProperty('User:u1');
  await signUpDraft.write({ form: {}, done: [], password: 'secret' });
  await session.logout();
  expect(session.getState().client.cache.extract()).toEqual({});
  expect(await store.get('TOKEN_PROVIDER')).toBeUndefined();
  expect(await secureStore.get('sign-up')).toBeUndefined();
  expect(session.getState().isLoggedIn).toBe(false);
  expect(reports.at(-1)).toEqual(nobody);
});

test('the user stays signed in if the service fails to delete the account', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { session } = await start({ replies: [me(), refusal, reply({ data: { harakiri: true } })] });
  await expect(session.deleteAccount({ feedback: '' })).rejects.toThrow('No');
  expect(session.getState()).toMatchObject({ isLoggedIn: true, isDeleted: false });
  expect(await session.deleteAccount({ feedback: '' })).toEqual({ harakiri: true });
  expect(session.getState()).toMatchObject({ isLoggedIn: false, isDeleted: true });
});

test('a sign-up resumes after a restart', async () => {
  await signUpDraft.write({ form: { email: 'someone@example.com' }, done: ['BIRTHDAY'] });
  const { session } = await start({ token: async () => undefined });
  expect(session.getState()).toMatchObject({ isLoggedIn: false, isInSignUpFlow: true });
  await session.cancelSignUp();
  expect(session.getState().isInSignUpFlow).toBe(false);
  expect(await signUpDraft.read()).toBeUndefined();
});
