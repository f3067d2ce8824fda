/*
 * Checks that stamps keep rising after implausible input, that a change recorded late keeps its
 * early stamp, and that a copy leaves out the oldest deletions.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { EditStamps } from './EditStamps';

test.each([Number.MAX_SAFE_INTEGER, 2 ** 52.9, Number.POSITIVE_INFINITY, '7', undefined])(
  'a received stamp of %s does not use up the number range',
  (sent) => {
    // Two devices, to show that both replace the value alike: each input here is rejected and
    // becomes 1, which is `latestReceived + 1`.
    const [writer, reader] = [new EditStamps(), new EditStamps()];
    let latest = writer.receive(sent);
    expect(reader.receive(sent)).toBe(latest);
    for (let i = 0; i < 3; i++) {
      const next = writer.next();
      expect(next).toBeGreaterThan(latest);
      expect(reader.receive(next)).toBe(next);
      latest = next;
    }
  },
);

test('a change made just before a device froze is not recorded as a later one', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const stamps = new EditStamps();
  const record = (stamp: number) => stamps.recordChange(1, 'color', stamp);
  // With a clock that is behind, the changes of two frames share a stamp.
  stamps.receive(stamps.next() + 2 ** 20);
  // `receive` has put `latest` 16 ticks (160 ms) ahead of the clock, so 16 ms later `now` still
  // returns this same stamp.
  const first = stamps.now();
  record(first);
  vi.advanceTimersByTime(16);
  const second = stamps.now();
  vi.advanceTimersByTime(10_000);
  record(second);
  expect([second, stamps.get(1, 'color')]).toEqual([first, first]);
});

test('a copy contains the latest 5,000 deletions', () => {
  const stamps = new EditStamps();
  // Descending ids insert the oldest stamp last, so the limit has to go by stamp and not by
  // insertion order.
  for (let id = 5001; id > 0; id--) stamps.delete(id, id);
  const deleted = stamps.toTable([], () => true)?.deleted;
  expect([deleted?.size, deleted?.has(1), deleted?.has(2)]).toEqual([5000, false, true]);
});
