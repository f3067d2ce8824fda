import { act, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ToastTimer } from './ToastTimer';
import { getLongTimeDiff, getTimeDiff } from './timeDiff';

afterEach(() => void vi.useRealTimers());

test.each([
  [0, [true, false, false]],
  [1000, [false, true, false]],
])('with a delay of %i ms, the toast window opens and closes once', (delay, expected) => {
  vi.useFakeTimers();
  const { container } = render(
    <ToastTimer delay={delay} timeout={1000}>
      {({ isInTimeout }) => String(isInTimeout)}
    </ToastTimer>,
  );
  for (const isInTimeout of expected) {
    expect(container.textContent).toBe(String(isInTimeout));
    act(() => vi.advanceTimersByTime(1000));
  }
});

test.each([
  ['2024-03-10T11:59:01Z', '59s', '59 seconds'],
  ['2024-03-10T11:00:00Z', '1h', '1 hour'],
  ['2024-03-07T01:00:00Z', '3d', '3 days'],
  ['2023-11-01T00:00:00Z', '4mo', '4 months'],
  ['2024-03-10T12:05:00Z', '1s', '1 second'],
  ['not a date', '1s', '1 second'],
])('%s was %s ago', (time, short, long) => {
  const now = Date.parse('2024-03-10T12:00:00Z');
  expect([getTimeDiff(time, now), getLongTimeDiff(time, now)]).toEqual([short, long]);
});
