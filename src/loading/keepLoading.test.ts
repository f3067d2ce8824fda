import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keepLoading } from './keepLoading';

const network = new EventTarget();
const failure = (status?: number) => Object.assign(new Error('failed'), { status });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('addEventListener', network.addEventListener.bind(network));
  vi.stubGlobal('removeEventListener', network.removeEventListener.bind(network));
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('repeats a load with growing pauses until it succeeds', async () => {
  const load = vi.fn().mockRejectedValue(failure(503));
  const onLoaded = vi.fn();
  keepLoading(load, { onLoaded });

  const attempts: number[] = [];
  for (const ms of [0, 999, 1, 2000, 4000, 8000, 16_000, 30_000, 30_000]) {
    await vi.advanceTimersByTimeAsync(ms);
    attempts.push(load.mock.calls.length);
  }
  expect(attempts).toEqual([1, 1, 2, 3, 4, 5, 6, 7, 8]);

  load.mockResolvedValue('mesh');
  network.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(0);
  expect(onLoaded.mock.calls).toEqual([['mesh']]);

  network.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(load).toHaveBeenCalledTimes(9);
});

test('ends at a final failure or when cancelled', async () => {
  const onLoaded = vi.fn();
  const onFailed = vi.fn();
  const discard = vi.fn();
  const missing = vi.fn().mockRejectedValue(failure(404));
  keepLoading(missing, { onLoaded, onFailed });
  const cancelled = vi.fn().mockRejectedValue(failure());
  const cancel = keepLoading(cancelled, { onLoaded });
  keepLoading(async () => 'late', { onLoaded, discard })();
  await vi.advanceTimersByTimeAsync(0);
  cancel();

  network.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(missing).toHaveBeenCalledTimes(1);
  expect(onFailed.mock.calls).toEqual([[failure(404), true]]);
  expect(cancelled).toHaveBeenCalledTimes(1);
  expect(onLoaded).not.toHaveBeenCalled();
  expect(discard.mock.calls).toEqual([['late']]);
});
