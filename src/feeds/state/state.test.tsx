/*
 * Covers the selection rules of a feed list, the comparisons for newer content and the tracking of
 * a following count that crosses zero. Mocks stand in for the writes, the analytics and the
 * storage, so the tests check the calls made.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createDummySpaceMin } from '#/data/dummyCreators';
import { isLatestVersionHigherThanFeed, isMoreRecentThanFeed } from './newerContent';
import { resolveSpaceListState } from './SpaceListState';
import { FLAG_NAME, useUserFollowingTracker } from './useUserFollowingTracker';

beforeEach(() => {
  // The tracker delays its report with a timer, which the last test moves forward by hand.
  vi.useFakeTimers();
  localStorage.clear();
});
afterEach(() => void vi.useRealTimers());

/**
 * Leaves loading out, so it takes the value of refetching. The write is only recorded: the state
 * keeps the selection it was built with.
 */
function listState(selected: string | undefined, refetching = false, shownIndex = 0) {
  const [write, logEvent] = [vi.fn(), vi.fn()];
  const spaces = ['a', 'b', 'c'].map((id) => createDummySpaceMin(id));
  const state = resolveSpaceListState(spaces, selected, write, { logEvent }, undefined, refetching, {
    shownIndex,
  });
  return { state, write, logEvent };
}

// The columns are the title, selected id, refetching, last shown index, expected index, expected
// selected id and expected writes. In the fifth row index 3 is past the end of three spaces, so it
// is capped at 2 and 'c' is written.
test.each([
  ['nothing', undefined, false, 0, 0, undefined, [['a']]],
  ['nothing during a refetch', undefined, true, 0, 0, undefined, []],
  ['a listed space', 'b', false, 0, 1, 'b', []],
  ['a space that is no longer listed', 'x', false, 1, 1, undefined, [['b']]],
  ['a space that was last and is no longer listed', 'x', false, 3, 2, undefined, [['c']]],
  ['a space that is not listed yet', 'x', true, 1, 1, undefined, []],
])('with %s selected', (_, selected, refetching, shownIndex, index, id, writes) => {
  const { state, write } = listState(selected, refetching, shownIndex);
  expect([state?.selectedSpaceIndex, state?.getSelectedSpace()?.id]).toEqual([index, id]);
  expect(write.mock.calls).toEqual(writes);
});

test('selecting logs the direction, and an index outside the list throws', () => {
  const { state, write, logEvent } = listState('b');
  // The selection stays at 'b', index 1, throughout: 0 lies above it and gives 'up', while 1 and 2
  // both give 'down'.
  for (const index of [0, 1, 2]) state?.setSelectedSpaceIndex(index);
  for (const index of [-1, 3]) expect(() => state?.setSelectedSpaceIndex(index)).toThrow('Misuse');
  expect(write.mock.calls.flat()).toEqual(['a', 'b', 'c']);
  expect(logEvent.mock.calls.map(([, { direction }]) => direction)).toEqual(['up', 'down', 'down']);
});

test('newer content is a higher version or a later update', () => {
  const versions = [
    ['10', '9'],
    ['11', '11'],
    ['12', null],
    [undefined, '1'],
  ] as const;
  expect(versions.map(([polled, loaded]) => isLatestVersionHigherThanFeed(polled, loaded))).toEqual([
    true,
    false,
    false,
    false,
  ]);
  const loaded = [{ updatedAt: '2024-01-01T10:00:00.000Z' }];
  // The second time is the same instant as the loaded one, 10:00 UTC, so it is not newer.
  const times = ['2024-01-01T10:00:01Z', '2024-01-01T11:00:00+01:00', 'garbage', undefined];
  expect(times.map((time) => isMoreRecentThanFeed(time, loaded))).toEqual([true, false, false, false]);
  expect(isMoreRecentThanFeed(times[0], [])).toBe(false);
});

// The columns are the stored flag, the successive counts and the expected reloads. With 'false'
// and [1, 0], the flag agrees with the first count, so the mount reports nothing; the step to 0
// then starts the timer for one reload.
test.each([
  [undefined, [0], 1],
  ['true', [0], 0],
  ['true', [2], 1],
  ['false', [3, 2], 0],
  ['false', [1, 0], 1],
])(
  'stored %s and following counts %j reload %i times, even after unmount',
  async (stored, counts, reloads) => {
    const storage = { get: async () => stored, set: vi.fn(async () => {}) };
    const reload = vi.fn();
    const { rerender, unmount } = renderHook(
      (totalCount) =>
        useUserFollowingTracker({
          user: { following: { totalCount } },
          storage,
          onChangeToOrFromZero: reload,
        }),
      { initialProps: counts[0] },
    );
    for (const totalCount of counts) await act(async () => rerender(totalCount));
    unmount();
    // Equals the tracker's default delay, so a report still pending at unmount fires here.
    vi.advanceTimersByTime(1000);
    expect(reload).toHaveBeenCalledTimes(reloads);
    // Unmounting writes the flag once, from the last count.
    expect(storage.set.mock.calls).toEqual([[FLAG_NAME, String(counts.at(-1) === 0)]]);
  },
);
