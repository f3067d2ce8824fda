import { beforeEach, expect, test, vi } from 'vitest';
import { secureStore } from '../secureStore';
import { SecretGroup } from '../secureStore/SecretGroup';
import { replace } from '../testing/replace';
import { identity } from '.';

const HOUR_S = 3600;
const encode = (claims: object) => Buffer.from(JSON.stringify(claims)).toString('base64url');

/** A token issued by the service's clock, which may differ from the device's. */
const tokenAt = (iat: number, claims = {}) =>
  `e30.${encode({ iat, exp: iat + HOUR_S, sub: 'u1', ...claims })}.sig`;

let serviceTime: number;
let refreshes: number;
let url: string;
let respond: () => Response;

const tokens = () =>
  Response.json({
    AuthenticationResult: {
      AccessToken: tokenAt(serviceTime),
      IdToken: tokenAt(serviceTime, { email: 'zoë@example.com', 'cognito:groups': ['Employees'] }),
      RefreshToken: 'refresh',
    },
  });
const errorResponse = (code: string, status = 400) =>
  Response.json({ __type: code, message: 'No' }, { status });

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  // Two hours behind: by the device clock every token would have expired.
  serviceTime = Date.now() / 1000 - 2 * HOUR_S;
  refreshes = 0;
  respond = tokens;
  vi.stubGlobal('fetch', async (requestedUrl: string, { body }: RequestInit) => {
    url = requestedUrl;
    if (String(body).includes('REFRESH_TOKEN_AUTH')) refreshes++;
    return respond();
  });
  identity.configure({ region: 'us-east-1', userPoolWebClientId: 'client', endpoint: 'http://identity' });
  await identity.signIn('zoë@example.com', 'password');
});

function advanceTime(seconds: number): void {
  vi.setSystemTime(Date.now() + seconds * 1000);
  serviceTime += seconds;
}

test('a token is reused until it expires, then concurrent callers share one refresh', async () => {
  const first = await identity.token();
  expect(first).toBe(tokenAt(serviceTime));
  expect(await identity.current()).toEqual({
    attributes: { sub: 'u1', email: 'zoë@example.com' },
    groups: ['Employees'],
  });
  advanceTime(HOUR_S);
  const renewed = await Promise.all([identity.token(), identity.token()]);
  expect(renewed).toEqual([tokenAt(serviceTime), tokenAt(serviceTime)]);
  expect(refreshes).toBe(1);
});

test.each([
  ['before the token was issued', 0, 2 * HOUR_S],
  ['to a time when the token was new', 1800, 1500],
])('after the device clock was set back %s, the token is renewed once', async (_, age, seconds) => {
  advanceTime(age);
  await identity.token();
  vi.setSystemTime(Date.now() - seconds * 1000);
  respond = () => new Response('<html>', { status: 502 });
  await expect(identity.token()).rejects.toThrow();
  respond = tokens;
  for (let i = 0; i < 2; i++) expect(await identity.token()).toBe(tokenAt(serviceTime));
  expect(refreshes).toBe(2);
});

test('requests go to the user pool in its region unless an endpoint is set', async () => {
  expect(url).toBe('http://identity');
  identity.configure({ region: 'eu-west-1', userPoolWebClientId: 'client' });
  await identity.signIn('zoë@example.com', 'password');
  expect(url).toBe('https://cognito-idp.eu-west-1.amazonaws.com/');
});

test('a token that the service rejects is renewed once', async () => {
  const rejected = await identity.token();
  advanceTime(1);
  const renewed = await identity.token(rejected);
  expect(renewed).not.toBe(rejected);
  expect([await identity.token(rejected), await identity.token(), refreshes]).toEqual([renewed, renewed, 1]);
});

test.each<[string, () => Response]>([
  [
    'there is no network',
    () => {
      throw new TypeError('Failed to fetch');
    },
  ],
  ['a proxy answers', () => new Response('<html>')],
  ['the service is down', () => new Response('<html>', { status: 502 })],
  ['the service fails', () => errorResponse('InternalErrorException', 500)],
  ['there are too many requests', () => errorResponse('TooManyRequestsException')],
  ['a firewall refuses requests', () => errorResponse('ForbiddenException')],
])('the user stays signed in while %s', async (_, response) => {
  advanceTime(HOUR_S);
  respond = response;
  await expect(identity.token()).rejects.toThrow();
  respond = tokens;
  expect(await identity.token()).toBe(tokenAt(serviceTime));
});

test.each(['NotAuthorizedException', 'UserNotFoundException', 'PasswordResetRequiredException'])(
  '%s ends the session',
  async (code) => {
    advanceTime(HOUR_S);
    respond = () => errorResponse(code);
    expect(await identity.token()).toBeUndefined();
    respond = tokens;
    expect(await identity.token()).toBeUndefined();
    expect(await identity.current()).toBeUndefined();
  },
);

test('the user stays signed in while the tokens cannot be read', async () => {
  SecretGroup.forgetCached();
  const { get } = secureStore;
  replace(secureStore, { get: () => Promise.reject(new Error('The device is locked.')) });
  await expect(identity.token()).rejects.toThrow('locked');
  replace(secureStore, { get });
  expect(await identity.token()).toBe(tokenAt(serviceTime));
});

test('a token refreshed during sign-out is discarded', async () => {
  advanceTime(HOUR_S);
  const renewed = identity.token();
  await identity.signOut();
  expect(await renewed).toBeUndefined();
  expect(await identity.current()).toBeUndefined();
});
