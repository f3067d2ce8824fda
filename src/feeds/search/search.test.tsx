import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { Navigator } from '#/core/types/Navigator';
import { createDummyUserFragment } from '#/data/dummyCreators';
import { listOf } from '#/data/testing/mockService';
import { ME, renderSignedIn } from '../testing/renderSignedIn';
import { SearchScreenComponent } from './SearchScreenComponent';

afterEach(() => void vi.useRealTimers());

const spaces = { __typename: 'SpaceConnection', edges: [], totalCount: 1500 };
const RESPONSES: Record<string, object> = {
  Places: { getPlaces: listOf('Place', [{ __typename: 'Place', id: 'pier', name: 'The pier', spaces }]) },
  SuggestTags: { suggestTags: listOf('Tag', [], { totalCount: 0 }) },
  FollowSuggestions: { getFollowSuggestions: listOf('User', [ME, createDummyUserFragment('ana', 'ana')]) },
};

function openSearch(disableSearchShortEntries: boolean, searchType = 'LOCATION') {
  const navigator = { setScreenProps: vi.fn(), pushScreen: vi.fn() };
  const view = renderSignedIn(
    <SearchScreenComponent navigator={navigator as unknown as Navigator} searchType={searchType} />,
    {
      flags: { disableSearchShortEntries },
      respond: ({ operationName }) => RESPONSES[operationName],
    },
  );
  return { ...view, navigator };
}

test.each([
  [false, ['', 'pi', 'pie']],
  [true, ['', 'pie']],
])(
  'places are searched half a second after the last keystroke (short entries disabled: %s)',
  async (flag, queries) => {
    vi.useFakeTimers();
    const { requests, navigator } = openSearch(flag);
    for (const [value, pause] of [
      ['p', 499],
      ['pi', 500],
      ['pie', 500],
    ] as const) {
      fireEvent.change(screen.getByTestId('search_input'), { target: { value } });
      expect(navigator.setScreenProps).toHaveBeenLastCalledWith({ searchText: value });
      await act(() => vi.advanceTimersByTimeAsync(pause));
      await act(() => vi.advanceTimersByTimeAsync(0));
    }
    vi.useRealTimers();
    await screen.findByText('2k spaces');
    const sent = requests.filter(({ operationName }) => operationName === 'Places');
    expect(sent.map(({ variables }) => variables.filters.text)).toEqual(queries);
  },
);

test('returning to cached results starts their list afresh', async () => {
  vi.useFakeTimers();
  openSearch(false);
  const listFor = async (value: string) => {
    fireEvent.change(screen.getByTestId('search_input'), { target: { value } });
    await act(() => vi.advanceTimersByTimeAsync(500));
    await act(() => vi.advanceTimersByTimeAsync(50));
    return screen.getByTestId('search_results');
  };
  await listFor('pi');
  (await listFor('pie')).scrollTop = 300;
  expect((await listFor('pi')).scrollTop).toBe(0);
});

test('suggested users can be opened and followed, except for oneself', async () => {
  const { navigator, events } = openSearch(true, 'USER');
  fireEvent.click(await screen.findByText('@ana'));
  expect(screen.getAllByText('FOLLOW')).toHaveLength(1);
  expect(screen.getAllByRole('tab').map((tab) => tab.textContent)).toEqual(['People', 'Locations']);
  expect(navigator.pushScreen.mock.calls[0]?.[0]).toEqual({
    name: 'PROFILE',
    userID: 'ana',
    skipUpdate: false,
  });
  expect(events).toEqual([['selected_profile_from_search', { id: 'ana', fromSuggest: true }]]);
});
