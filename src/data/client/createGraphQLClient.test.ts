import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Me } from '../documents/users';
import { createGraphQLClient, type GraphQLClientOptions } from './createGraphQLClient';
import { getSanitizedMessageFromError } from './errors';

const uri = 'https://api.example.com/graphql';
const json = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });
const failing = (error: object) => () => json({ data: { me: null }, errors: [{ message: 'no', ...error }] });

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Queries the viewer and waits for all retries. */
async function runQuery(
  respond: (signal?: AbortSignal | null) => Response | Promise<Response>,
  options: Partial<GraphQLClientOptions> = {},
  signal?: AbortSignal,
) {
  const requests: Headers[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (_, init) => {
    requests.push(new Headers(init?.headers));
    return respond(init?.signal);
  });
  const outcome = createGraphQLClient({ uri, ...options })
    .query({ query: Me, context: { fetchOptions: { signal } } })
    .then(
      ({ data }) => data,
      (error: Error & { statusCode?: number }) => error,
    );
  await vi.runAllTimersAsync();
  return { outcome: await outcome, requests };
}

test.each([
  ['an overloaded service', () => json({}, 503), 3, { statusCode: 503 }],
  ['too many requests', () => json({}, 429), 3, { statusCode: 429 }],
  ['an unknown URL', () => json({}, 404), 1, { statusCode: 404 }],
  ['HTML instead of JSON', () => new Response('<html>'), 1, { statusCode: 200 }],
  ['a response that breaks off', () => new Response('{"data":{"me'), 3, { statusCode: 200 }],
  [
    'no connection',
    () => {
      throw new TypeError('Failed to fetch');
    },
    3,
    { message: 'Failed to fetch' },
  ],
  [
    'offline mode',
    () => {
      throw new Error('OFFLINE_MODE');
    },
    1,
    { message: 'OFFLINE_MODE' },
  ],
  [
    'an internal error',
    failing({ errorType: 'INTERNAL', errorMessage: 'broken' }),
    3,
    { statusCode: 500, message: 'broken' },
  ],
  [
    'an internal exception',
    failing({ errorMessage: 'broken', extensions: { exception: { errorType: 'INTERNAL' } } }),
    3,
    { statusCode: 500 },
  ],
  ['a validation error', failing({ errorType: 'VALIDATION', extensions: {} }), 1, { message: 'no' }],
] as [string, () => Response, number, object][])('%s', async (_, respond, attempts, error) => {
  const { outcome, requests } = await runQuery(respond);
  expect(requests).toHaveLength(attempts);
  expect(outcome).toMatchObject(error);
});

test('a cancelled request is neither repeated nor logged as an error', async () => {
  const { requests } = await runQuery(() => {
    throw new DOMException('Cancelled', 'AbortError');
  });
  expect(requests).toHaveLength(1);
  expect(console.error).not.toHaveBeenCalled();
});

test('a request that is cancelled before its next attempt is not sent again', async () => {
  const controller = new AbortController();
  const { requests } = await runQuery(
    () => {
      setTimeout(() => controller.abort());
      throw new TypeError('Failed to fetch');
    },
    {},
    controller.signal,
  );
  expect(requests).toHaveLength(1);
});

test('a request without a response is cancelled and fails', async () => {
  let signal: AbortSignal | null | undefined;
  const { outcome, requests } = await runQuery((sent) => {
    signal = sent;
    return new Promise(() => {});
  });
  expect(requests).toHaveLength(1);
  expect(signal?.aborted).toBe(true);
  expect(outcome).toMatchObject({ message: 'The service did not respond in time.' });
});

test('the token is requested once and sent unchanged; without one the request is anonymous', async () => {
  const getAuthToken = vi.fn(async () => 'token');
  const { requests } = await runQuery(() => json({}, 500), { getAuthToken, apiKey: 'KEY' });
  expect(getAuthToken).toHaveBeenCalledTimes(1);
  expect(requests.map((headers) => headers.get('authorization'))).toEqual(['token', 'token', 'token']);
  expect(requests[0]?.get('x-api-key')).toBe('KEY');

  for (const options of [{}, { getAuthToken: async () => '' }]) {
    const [headers] = (await runQuery(() => json({ data: { me: null } }), options)).requests;
    expect(headers?.get('authorization')).toBe('ANONYMOUS');
    expect(headers?.has('x-api-key')).toBe(false);
  }
});

test('user-facing error messages', async () => {
  const messages = async (respond: () => Response) => {
    const { outcome } = await runQuery(respond);
    return ['SpaceByIDContainer', 'UsersContainer'].map((name) =>
      getSanitizedMessageFromError(outcome, name),
    );
  };
  const fallback = 'Uh oh! Something went wrong - please try again.';
  expect(await messages(failing({ errorType: 'VALIDATION' }))).toEqual([
    'Capture not found',
    'Given input is invalid',
  ]);
  expect(await messages(failing({ errorType: 'AUTHORIZATION' }))).toEqual(
    Array(2).fill('Operation is not authorized'),
  );
  expect(await messages(failing({}))).toEqual(['Capture not found', fallback]);
  expect(await messages(() => json({}, 404))).toEqual([fallback, fallback]);
});
