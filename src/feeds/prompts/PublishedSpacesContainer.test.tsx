import { act, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { ScreenMemory, ScreenMemoryContext } from '#/core/ScreenMemory';
import { createDummySpaceMin } from '#/data/dummyCreators';
import { listOf, mockService, renderContainer } from '#/data/testing/mockService';
import { PublishedSpacesContainer } from './PublishedSpacesContainer';

const memory = new ScreenMemory();
const InScreen = (props: Parameters<typeof PublishedSpacesContainer>[0]) => (
  <ScreenMemoryContext value={memory}>
    <PublishedSpacesContainer {...props} />
  </ScreenMemoryContext>
);

const space = (privacy: string) => ({ ...createDummySpaceMin(privacy), privacy });

test.each([
  ['PRIVATE', 3],
  ['PUBLIC', 2],
])('deleting a %s space leaves %i of 3 published', async (deleted, count) => {
  const spaces = ['PRIVATE', 'PUBLIC', 'PERSONAL'].map(space);
  const { client } = mockService(({ variables: { filters } }) => ({
    getSpaces: filters.after
      ? listOf('Space', [createDummySpaceMin('next')], { totalCount: 4, hasNextPage: true })
      : listOf('Space', spaces, { totalCount: filters.privacy ? 2 : 5, hasNextPage: true }),
  }));
  const container = renderContainer(client, PublishedSpacesContainer, { userID: 'me' });
  await waitFor(() => expect(container.last.totalCount).toBe(3));

  const before = container.last.spaces;
  act(() => void client.cache.modify({ id: `Space:${deleted}`, fields: { deletedAt: () => 'now' } }));
  await waitFor(() => expect(container.last.spaces).not.toBe(before));
  expect(container.last.totalCount).toBe(count);
  expect(container.last.spaces).toHaveLength(count - 1);

  // The next page brings a total without the deleted space.
  act(() => container.last.fetchMore());
  await waitFor(() => expect(container.last.spaces).toHaveLength(count));
  expect(container.last.totalCount).toBe(count);
});

test.each([
  ['complete', false],
  ['partly loaded', true],
])(
  'a draft that was deleted while the screen was covered does not count as published in a %s list',
  async (_, hasMore) => {
    let draftCount = 1;
    const { client } = mockService(({ variables: { filters } }) => {
      if (filters.privacy) return { getSpaces: listOf('Space', [], { totalCount: draftCount }) };
      const page = space(filters.after ? 'PUBLIC' : 'PRIVATE');
      return {
        getSpaces: listOf('Space', [page], { totalCount: 2, hasNextPage: hasMore || !filters.after }),
      };
    });
    const screen = renderContainer(client, InScreen, { userID: 'me' });
    await waitFor(() => expect(screen.last.hasMoreData).toBe(true));
    act(() => screen.last.fetchMore());
    await waitFor(() => expect(screen.last).toMatchObject({ spaces: [{ id: 'PUBLIC' }], totalCount: 1 }));
    screen.unmount();

    client.cache.modify({ id: 'Space:PRIVATE', fields: { deletedAt: () => 'now' } });
    draftCount = 0;
    const uncovered = renderContainer(client, InScreen, { userID: 'me' });
    await waitFor(() => expect(JSON.stringify(client.extract())).toContain('"totalCount":0'));
    await act(async () => {});
    expect(uncovered.last.totalCount).toBe(1);
  },
);
