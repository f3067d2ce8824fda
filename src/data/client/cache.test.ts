import { expect, test } from 'vitest';
import { Space, SpaceMin, User } from '../documents/fragments';
import { gql } from '../documents/gql';
import { Spaces, SpacesWithTotalCount } from '../documents/spaces';
import {
  createDummyComment,
  createDummySpace,
  createDummySpaceMin,
  createDummyUserFragment,
} from '../dummyCreators';
import { appendingPage, createCache } from './createCache';
import type { RecordCache } from './RecordCache';
import { hasUser, readRecord, writeRecord } from './records';

// Cache behavior that the containers rely on across Apollo upgrades.

const list = (totalCount?: number) => ({
  getSpaces: {
    __typename: 'SpaceConnection',
    edges: [],
    totalCount,
    pageInfo: { hasPreviousPage: false, hasNextPage: false },
  },
});

test('a list is keyed by its filters, ignoring order and undefined values', () => {
  const cache = createCache();
  cache.writeQuery({ query: Spaces, variables: { filters: { first: 10, creatorID: 'u' } }, data: list() });
  const isCached = (filters: object) => cache.readQuery({ query: Spaces, variables: { filters } }) !== null;
  expect(isCached({ creatorID: 'u', first: 10, after: undefined })).toBe(true);
  expect(isCached({ creatorID: 'u' })).toBe(false);
  expect(createCache().extract()).toEqual({});
});

test('documents that select different fields of a list are merged', () => {
  const cache = createCache();
  const variables = { filters: {} };
  cache.writeQuery({ query: SpacesWithTotalCount, variables, data: list(5) });
  cache.writeQuery({ query: Spaces, variables, data: list() });
  expect(cache.readQuery({ query: SpacesWithTotalCount, variables })?.getSpaces?.totalCount).toBe(5);

  const comments = {
    __typename: 'CommentConnection',
    totalCount: 1,
    edges: [{ __typename: 'CommentEdge', cursor: '', node: createDummyComment('c') }],
  };
  writeRecord(cache, 'Space:s', Space, { ...createDummySpace('s'), comments });
  writeRecord(cache, 'Space:s', SpaceMin, createDummySpaceMin('s', undefined, undefined, 'new name'));
  const space = readRecord(cache, 'Space:s', Space);
  expect(space?.comments.edges).toHaveLength(1);
  expect(space?.name).toBe('new name');
});

test('a long list is read as one array, and a change replaces only the affected record', () => {
  const cache = createCache();
  const queryOptions = { query: Spaces, variables: { filters: {} } };
  const write = (from: number, to: number, extensions?: object) => {
    const ids = Array.from({ length: to - from }, (_, index) => from + index);
    const edges = ids.map((id) => ({
      __typename: 'SpaceEdge',
      cursor: `${id}`,
      node: createDummySpaceMin(id),
    }));
    const data = { getSpaces: { ...list().getSpaces, edges } };
    cache.writeQuery({ ...queryOptions, data, extensions } as never);
  };
  const read = () => cache.readQuery(queryOptions)?.getSpaces?.edges.map(({ node }) => node) ?? [];

  write(0, 70);
  const before = read();
  writeRecord(cache, 'Space:40', gql('fragment Like on Space { myLikeID }'), { myLikeID: 'l' });
  const after = read();
  expect(before.map(({ id }) => Number(id))).toEqual(Array.from(before, (_, index) => index));
  expect(after.filter((space, index) => space !== before[index]).map(({ id }) => id)).toEqual(['40']);

  write(69, 75, appendingPage('new'));
  expect(read()).toHaveLength(75);
  expect(read()[40]).toBe(after[40]);
});

test('optimistic updates are applied again in one broadcast', () => {
  const cache = createCache() as RecordCache;
  const fragment = gql<{ __typename: string; name: string }>('fragment Name on Space { __typename name }');
  const write = (name: string) => writeRecord(cache, 'Space:1', fragment, { __typename: 'Space', name });
  write('old');
  for (const id of ['a', 'b']) {
    const update = () => write(readRecord(cache, 'Space:1', fragment)?.name + id);
    cache.recordOptimisticTransaction(update, id);
  }
  const names: string[] = [];
  const callback = ({ result }: { result: unknown }) => names.push((result as { name: string }).name);
  cache.watch({ id: 'Space:1', query: gql('query { name }'), optimistic: true, callback });
  write('new');
  cache.reapplyOptimisticUpdates();
  expect(names).toEqual(['oldab', 'newab']);
});

test('a fragment on an abstract type matches its possible types', () => {
  const cache = createCache();
  writeRecord(cache, 'Space:1', SpaceMin, createDummySpaceMin(1));
  writeRecord(cache, 'User:1', User, createDummyUserFragment(1));
  const onLikeSite = gql<{ myLikeID?: string | null }>('fragment Any on LikeSite { myLikeID }');
  const onItem = gql<{ id?: string }>(
    'fragment Item on NotificationItem { ... on Space { id } ... on User { id } }',
  );
  expect(readRecord(cache, 'Space:1', onLikeSite)).toHaveProperty('myLikeID');
  expect(readRecord(cache, 'User:1', onLikeSite)).not.toHaveProperty('myLikeID');
  expect(readRecord(cache, 'User:1', onItem)).toHaveProperty('id');
});

test('a record with a missing field is unreadable but distinguishable from an absent one', () => {
  const cache = createCache();
  writeRecord(cache, 'User:1', gql('fragment Name on User { id username }'), {
    __typename: 'User',
    id: '1',
    username: 'foo',
  });
  expect(readRecord(cache, 'User:1', User)).toBeNull();
  expect([hasUser(cache, '1'), hasUser(cache, '2')]).toEqual([true, false]);
});
