import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { defaultVeskContextValues } from '#/app/services/VeskContext';
import { listOf } from '#/data/testing/mockService';
import { device } from '#/platform/device';
import { otherApps } from '#/platform/otherApps';
import { store } from '#/platform/store';
import { replace } from '#/platform/testing/replace';
import { renderSignedIn } from '../testing/renderSignedIn';
import { InAppRatingController } from './InAppRatingController';
import { InAppRatingPrompt } from './InAppRatingPrompt';

const DAY_MS = 86_400_000;

beforeEach(() => localStorage.clear());

test.each([
  ['android', 2, 0, undefined, 'rating_seen_count1'],
  ['android', 1, 0, undefined, undefined],
  ['ios', 2, 0, undefined, undefined],
  ['android', 2, 1, 2.9, undefined],
  ['android', 2, 1, -3.1, 'rating_seen_count2'],
  ['android', 2, 2, 9.9, undefined],
  ['android', 2, 2, 10.1, 'rating_seen_count3'],
  ['android', 2, 3, 999, undefined],
] as const)(
  '%s, %i spaces, shown %i times, last %s days ago: %s',
  async (os, numSpaces, count, days, event) => {
    replace(device, { os });
    await store.set('num_prompts', String(count));
    if (days) await store.set('last_prompt_time', new Date(Date.now() - days * DAY_MS).toISOString());
    const analytics = { ...defaultVeskContextValues.analytics, logEvent: vi.fn() };
    const { container } = await act(async () =>
      renderSignedIn(
        <InAppRatingController
          numSpaces={numSpaces}
          enableInAppRatingPrompt
          rateLib={async () => {}}
          analytics={analytics}
        >
          {({ inRate }) => String(inRate)}
        </InAppRatingController>,
      ),
    );
    expect(container.textContent).toBe(String(Boolean(event)));
    expect(analytics.logEvent.mock.calls).toEqual(event ? [[event]] : []);
    expect(await store.get('num_prompts')).toBe(String(event ? count + 1 : count));
  },
);

test('the prompt waits for the draft count, and stays open until the store has opened', async () => {
  replace(device, { os: 'android' });
  replace(otherApps, { openStorePage: vi.fn(async () => {}).mockRejectedValueOnce(new Error('No store')) });
  let countDrafts = () => {};
  const drafts = new Promise((resolve) => {
    countDrafts = () => resolve({ getSpaces: { __typename: 'SpaceConnection', totalCount: 5 } });
  });
  const { client } = renderSignedIn(<InAppRatingPrompt userID="me" />, {
    flags: { enableInAppRatingPrompt: true },
    respond: ({ variables }) =>
      variables.filters.privacy
        ? drafts
        : { getSpaces: listOf('Space', [], { totalCount: 7, hasNextPage: true }) },
  });
  await waitFor(() => expect(JSON.stringify(client.extract())).toContain('"totalCount":7'));
  await act(async () => {});
  expect(await store.get('num_prompts')).toBeUndefined();

  countDrafts();
  fireEvent.click(await screen.findByText('LOVE IT!'));
  await screen.findByText('Cannot load store');
  fireEvent.click(screen.getByText('LOVE IT!'));
  await waitFor(() => expect(screen.queryByText('Review Plenoro')).toBeNull());
});
