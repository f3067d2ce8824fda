import { expect, test } from 'vitest';
import { Heap } from './Heap';
import { Range } from './Range';
import { RollingAverage } from './RollingAverage';
import { Scheduler } from './Scheduler';
import { Timer } from './Timer';

function heapOf(...numbers: number[]): Heap<number> {
  const heap = new Heap<number>((a, b) => a < b);
  heap.pushAll(numbers);
  return heap;
}

test('a heap pops in order, also after removals from the middle', () => {
  const all = heapOf(5, 3, 8, 1, 9, 2, 7);
  expect(Array.from({ length: all.count() }, () => all.pop())).toEqual([1, 2, 3, 5, 7, 8, 9]);
  expect(all.tryPeek()).toBeUndefined();
  expect(() => all.peek()).toThrow('[Heap], Cannot peek, heap is empty');

  const some = heapOf(1, 2, 3, 4, 5);
  expect(some.popWhere((n) => n % 2 === 1)).toEqual([1, 5, 3]);
  const small: number[] = [];
  some.popWhile(
    (n) => n < 4,
    (n) => small.push(n),
  );
  expect([small, some.count(), some.peek()]).toEqual([[2], 1, 4]);
  expect(heapOf(2, 1, 3, 4).clear().slice(0, 5)).toEqual([1, 2, 3, 4, undefined]);
});

test.each<[string, number, number | undefined, number[], string]>([
  ['once', 0.7, undefined, [0.35, 0.35, 0.7], '.|.!|.'],
  ['forever', 1, Number.POSITIVE_INFINITY, [0.5, 0.5, 0.5, 0.5], '.|.!|.|.!'],
  [
    'forever fires once for a long step and keeps the remainder',
    1,
    Number.POSITIVE_INFINITY,
    [3.75, 0.25],
    '.!|.!',
  ],
  ['for 0 seconds expires at the next update', 0, undefined, [0, 1], '.!|.'],
  ['forever with a total of 0', 0, Number.POSITIVE_INFINITY, [1, 1], '.!|.!'],
])('a timer that runs %s', (_, total, repeats, steps, expected) => {
  const timer = new Timer(total);
  let events = '';
  timer.addTimeUpEvent(() => {
    events += '!';
  });
  timer.start(repeats);
  const seen = steps.map((step) => {
    events = '.';
    timer.update(step);
    return events;
  });
  expect(seen.join('|')).toBe(expected);
  expect(timer.isRunning()).toBe(repeats !== undefined);
});

test('a timer reports progress, and can be restarted or stopped from its own events', () => {
  const timer = new Timer(20);
  const events: number[] = [];
  for (const time of [10, 5]) timer.addProgressEventAtTime(time, () => events.push(time));
  timer.addTimeUpEvent(() => {
    events.push(20);
    if (events.length < 5) timer.start();
  });
  timer.start();
  timer.update(6);
  expect(timer.getProgress()).toBeCloseTo(0.3);
  timer.update(14);
  expect([events, timer.getProgress(), timer.isRunning()]).toEqual([[5, 10, 20], 0, true]);
  timer.addProgressEventAtTime(12, () => timer.forceStop());
  timer.update(25);
  expect([events, timer.isRunning()]).toEqual([[5, 10, 20, 5, 10], false]);
  timer.setTotalTime(0);
  expect(timer.getProgress()).toBe(1);
});

class TestScheduler extends Scheduler {}

test('a scheduler runs due callbacks and defers newly added ones to the next update', () => {
  const scheduler = new TestScheduler(0);
  const events: string[] = [];
  const add = (name: string, delay?: number) =>
    scheduler.schedule({ delay, onComplete: () => events.push(name) });
  scheduler._updateTime(10);
  add('late', 2);
  const cancelled = add('cancelled', 1);
  scheduler.schedule({
    onComplete: () => {
      add('chained');
      scheduler.cancelEvent(cancelled);
    },
  });
  add('next');
  scheduler._updateTime(11.5);
  expect(events).toEqual(['next']);
  scheduler._updateTime(11.5);
  expect(events).toEqual(['next', 'chained']);
  scheduler._updateTime(12);
  scheduler._updateTime(11);
  scheduler._updateTime(13);
  expect(events).toEqual(['next', 'chained', 'late']);
});

test('a scheduler with rollback memory reruns callbacks after time rewinds', () => {
  const scheduler = new TestScheduler(5);
  const events: number[] = [];
  for (const delay of [1, 4, 8]) scheduler.schedule({ delay, onComplete: () => events.push(delay) });
  scheduler._updateTime(5);
  scheduler._updateTime(2);
  scheduler._updateTime(9);
  expect(events).toEqual([1, 4, 4, 8]);
});

test('ranges and averages', () => {
  const range = new Range(0, 1);
  expect([range.contains(1), range.clamp(2), range.average(), range.length()]).toEqual([true, 1, 0.5, 1]);
  const others = [new Range(1, 2), new Range(-1, 3), new Range(1.1, 2)];
  expect(others.map((other) => range.overlaps(other))).toEqual([true, true, false]);
  expect(() => range.setLow(2)).toThrow('[Range] assertion failed, range low > high');
  expect(range.low()).toBe(2);

  const average = new RollingAverage(3);
  for (const value of [3, 6, 9, 12]) average.record(value);
  expect(average.getAverage()).toBe(9);
  average.reset();
  average.record(4);
  expect(average.getAverage()).toBe(4);
});
