import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listenToEvents } from './listenToEvents';

class FakeEventSource {
  static readonly CLOSED = 2;
  static readonly all: FakeEventSource[] = [];
  readyState = 0;
  onopen = () => {};
  onerror = () => {};
  onmessage = (_: { data: string }) => {};

  constructor() {
    FakeEventSource.all.push(this);
  }

  close(): void {
    this.readyState = FakeEventSource.CLOSED;
  }

  /** What a browser does after an error response. */
  fail(): void {
    this.close();
    this.onerror();
  }
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  FakeEventSource.all.length = 0;
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('EventSource', FakeEventSource);
});

test('events arrive again after an error response', async () => {
  const onData = vi.fn();
  const stop = listenToEvents('/events', { onData });
  FakeEventSource.all[0]?.onopen();
  FakeEventSource.all[0]?.fail();
  await vi.advanceTimersByTimeAsync(60_000);
  FakeEventSource.all[1]?.onmessage({ data: 'news' });
  expect(onData).toHaveBeenCalledWith('news');
  stop();
  expect(FakeEventSource.all.map(({ readyState }) => readyState)).toEqual([2, 2]);
});

const eventStream = { headers: { 'Content-Type': 'text/event-stream' } };

test.each<[string, () => Response, boolean]>([
  ['the service is starting', () => new Response('', { status: 503 }), true],
  ['the service has just started', () => new Response('', eventStream), true],
  [
    'the connection is lost',
    () => {
      throw new TypeError('Failed to fetch');
    },
    true,
  ],
  ['there is no such service', () => new Response('', { status: 404 }), false],
  ['any path has the same page', () => new Response('<html>'), false],
])('a first connection fails since %s', async (_, respond, isRepeated) => {
  vi.stubGlobal('fetch', async () => respond());
  const onUnavailable = vi.fn();
  const stop = listenToEvents('/events', { onData() {}, onUnavailable });
  FakeEventSource.all[0]?.fail();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(FakeEventSource.all).toHaveLength(isRepeated ? 2 : 1);
  expect(onUnavailable).toHaveBeenCalledTimes(isRepeated ? 0 : 1);
  stop();
});
