import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HalcyraClient } from './HalcyraClient';
import { HttpClient, type HttpOptions } from './HttpClient';
import { perror, pollUntil, promisePoolIter, psleep, retryWithBackoff } from './promises';
import { Time } from './Time';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Advances timers until a promise settles. */
async function settle<T>(promise: Promise<T>): Promise<T> {
  promise.catch(() => {});
  await vi.runAllTimersAsync();
  return promise;
}

function stubFetch(...statuses: number[]) {
  const fetchMock = vi.fn(async (_url: string, _init: RequestInit) => {
    const status = statuses.length > 1 ? statuses.shift() : statuses[0];
    return new Response('{"ok":true}', { status, statusText: 'stub' });
  });
  vi.stubGlobal('fetch', fetchMock);
  return fetchMock;
}

test.each<[string, 'get' | 'post', Partial<HttpOptions>, number[], number, unknown]>([
  ['a 404 is not retried', 'get', {}, [404], 1, 404],
  ['a transient 503 is retried until it succeeds', 'get', {}, [503, 503, 503, 200], 4, { ok: true }],
  ['a persistent 503 fails after the last retry', 'get', {}, [503], 4, 503],
  ['a 429 is retried', 'get', {}, [429, 200], 2, { ok: true }],
  ['a POST is not retried', 'post', {}, [503, 200], 1, 503],
  [
    'a POST is retried with forceRetryHttpPost',
    'post',
    { forceRetryHttpPost: true },
    [503, 200],
    2,
    { ok: true },
  ],
  ['maxRetries 0 disables retries', 'get', { maxRetries: 0 }, [503, 200], 1, 503],
])('%s', async (_, method, options, statuses, attempts, result) => {
  const fetchMock = stubFetch(...statuses);
  const request = new HttpClient('http://host', {})[method]('/maps', {}, {}, {}, options);
  if (typeof result === 'number') await expect(settle(request)).rejects.toMatchObject({ status: result });
  else expect(await settle(request)).toEqual(result);
  expect(fetchMock).toHaveBeenCalledTimes(attempts);
});

test('a hanging attempt times out and is retried', async () => {
  const fetchMock = vi.fn(
    (_url: string, { signal }: RequestInit) =>
      new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(signal.reason))),
  );
  vi.stubGlobal('fetch', fetchMock);
  await expect(settle(new HttpClient('', {}).get('/maps'))).rejects.toThrow();
  expect(fetchMock).toHaveBeenCalledTimes(4);
});

test('a large scene can be saved on a slow connection', async () => {
  const fetchMock = vi.fn(
    (_url: string, { signal }: RequestInit) =>
      new Promise((resolve, reject) => {
        setTimeout(() => resolve(new Response('{}')), 90_000);
        signal?.addEventListener('abort', () => reject(signal.reason));
      }),
  );
  vi.stubGlobal('fetch', fetchMock);
  await settle(new HttpClient('', {}).put('/scene', {}, 'x'.repeat(3_000_000)));
  expect(fetchMock).toHaveBeenCalledTimes(1);
});

test.each([
  ['is read to its end', 6, 1, 'aaaaa'],
  ['is requested again once no more data arrives', 2, 3, undefined],
])('a large scene on a slow connection %s', async (_, sentChunks, requests, scene) => {
  const chunks = ['"', 'aa', 'a', 'aa', '"'];
  const fetchMock = vi.fn(async (_url: string, { signal }: RequestInit) => {
    const body = new ReadableStream({
      start(controller) {
        signal?.addEventListener('abort', () => controller.error(signal.reason));
        chunks.slice(0, sentChunks).forEach((chunk, i) => {
          setTimeout(() => controller.enqueue(new TextEncoder().encode(chunk)), i * 20_000);
        });
        if (sentChunks > chunks.length) setTimeout(() => controller.close(), 100_000);
      },
    });
    return new Response(body);
  });
  vi.stubGlobal('fetch', fetchMock);
  const reading = HalcyraClient.create('http://host/').readBlob('layer', 'scene');
  const blob = await settle(reading).catch(() => null);
  expect([blob?.value, fetchMock.mock.calls.length]).toEqual([scene, requests]);
});

test('a blob can be replaced behind a proxy that weakens its version', async () => {
  const fetchMock = vi.fn(async (_url: string, { headers }: RequestInit) => {
    const base = new Headers(headers).get('If-Match');
    if (base) return new Response('{}', { status: base === '"1"' ? 200 : 412 });
    return new Response('{}', { headers: { ETag: 'W/"1"' } });
  });
  vi.stubGlobal('fetch', fetchMock);
  const client = HalcyraClient.create('http://host/');
  const version = (await client.readBlob('layer', 'key'))?.version ?? '';
  expect(await client.replaceBlob('layer', 'key', 'value', version)).toBe(version);
  expect(await client.replaceBlob('layer', 'key', 'value', '"0"')).toBeNull();
});

test('builds the URL, headers and body of a request', async () => {
  const fetchMock = stubFetch(200);
  const client = new HttpClient('http://host:80', { json: true });
  const text = await client.put(
    '/maps/:mapID',
    { mapID: 'a/b' },
    undefined,
    { 'content-type': 'x' },
    { json: false },
  );
  expect(text).toBe('{"ok":true}');
  const [url, init] = fetchMock.mock.calls[0] ?? [];
  expect([url, init?.body, new Headers(init?.headers).get('Content-Type')]).toEqual([
    'http://host:80/maps/a%2Fb',
    '{}',
    'x',
  ]);
  expect(client.constructUrl('/maps', {}, { q: 'a&b', id: [1, 2], none: undefined })).toBe(
    'http://host:80/maps?q=a%26b&id=1&id=2',
  );
});

test('backoff grows up to the maximum delay', async () => {
  const times: number[] = [];
  const start = Date.now();
  const info = vi.fn();
  const failing = retryWithBackoff(
    Time.Seconds(1),
    Time.Seconds(2.5),
    5,
    2,
    () => {
      times.push((Date.now() - start) / 1000);
      throw new Error(`number ${times.length}`);
    },
    () => true,
    { info },
  );
  await expect(settle(failing)).rejects.toThrow('number 6');
  expect(times).toEqual([0, 1, 3, 5.5, 8, 10.5]);
  expect(info).toHaveBeenNthCalledWith(3, 'Waiting 2.5 seconds before next try retries=3 error=number 3');
});

test('polling respects the attempt limit', async () => {
  const predicate = vi.fn(() => false);
  const start = Date.now();
  expect(await settle(perror(pollUntil(predicate, 'timed out', 1000, 10)))).toMatchObject({
    message: 'timed out',
  });
  expect([predicate.mock.calls.length, Date.now() - start]).toEqual([10, 9000]);
  predicate.mockReturnValueOnce(false).mockReturnValueOnce(true);
  expect(await settle(pollUntil(predicate, '', 1000, 2, 'here'))).toBe('here');
});

test('a pool respects its concurrency limit and the item order', async () => {
  const events: string[] = [];
  const work = async (seconds: number) => {
    events.push(`+${seconds}`);
    await psleep(seconds * 1000);
    events.push(`-${seconds}`);
  };
  await settle(promisePoolIter([3, 1, 4], 2, work));
  expect(events).toEqual(['+3', '+1', '-1', '+4', '-3', '-4']);
});
