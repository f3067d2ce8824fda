import { act, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { createDummySpaceMin } from '#/data/dummyCreators';
import { listOf, mockService, renderContainer } from '#/data/testing/mockService';
import { PublishedSpacesContainer } from './PublishedSpacesContainer';

test.each([
  ['PRIVATE', 3],
  ['PUBLIC', 2],
])('deleting a %s space leaves %i of 3 published', async (deleted, count) => {
  const spaces = ['PRIVATE', 'PUBLIC', 'PERSONAL'].map((id) => ({ ...createDummySpaceMin(id), privacy: id }));
  const { client } = mockService(({ variables: { filters } }) => ({
    getSpaces: filters.after
      ? listOf('Space', [], { totalCount: 4 })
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
  await waitFor(() => expect(container.last.hasMoreData).toBe(false));
  expect(container.last.totalCount).toBe(count);
});
