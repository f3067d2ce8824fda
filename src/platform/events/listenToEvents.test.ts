import { afterEach, expect, test, vi } from 'vitest';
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

test('events arrive again after an error response, unless there never was a service', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('EventSource', FakeEventSource);
  const [onData, onUnavailable] = [vi.fn(), vi.fn()];
  const stop = listenToEvents('/events', { onData, onUnavailable });
  FakeEventSource.all[0]?.onopen();
  FakeEventSource.all[0]?.fail();
  await vi.advanceTimersByTimeAsync(60_000);
  FakeEventSource.all[1]?.onmessage({ data: 'news' });
  expect(onData).toHaveBeenCalledWith('news');
  expect(onUnavailable).not.toHaveBeenCalled();
  stop();
  expect(FakeEventSource.all.map(({ readyState }) => readyState)).toEqual([2, 2]);

  listenToEvents('/missing', { onData, onUnavailable });
  FakeEventSource.all[2]?.fail();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onUnavailable).toHaveBeenCalledOnce();
  expect(FakeEventSource.all).toHaveLength(3);
});
