import { act, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { Comments } from '../documents/comments';
import { SpaceMin } from '../documents/fragments';
import { createDummyComment, createDummySpaceMin, createDummyUserFragment } from '../dummyCreators';
import { listOf, serve, show, stagesOf } from '../testing/serve';
import { CommentsForSpaceContainer } from './CommentsForSpaceContainer';
import { OptimisticCommentCreateContainer, OptimisticCommentDeleteContainer } from './commentChanges';

// A user without a profile photo.
const user = { ...createDummyUserFragment('viewer', 'me'), profileUrl: null };
const refusal = [{ __typename: 'UserError', message: 'no', field: null }];

const comments = (ids: string[], totalCount: number, hasNextPage = false) => ({
  getSpaceByID: {
    __typename: 'SpacePayload',
    id: 's',
    userErrors: null,
    node: {
      __typename: 'Space',
      id: 's',
      comments: listOf(
        'Comment',
        ids.map((id) => createDummyComment(id)),
        { totalCount, hasNextPage },
      ),
    },
  },
});

function open(reply: object | null) {
  const service = serve(({ operationName, variables }) => {
    if (operationName === 'Comments') {
      return variables.after ? comments(['1', '3'], 3) : comments(['1', '2'], 3, true);
    }
    return { commentCreate: reply, commentDelete: reply };
  });
  const { cache } = service.client;
  const space = { id: 'Space:s', fragment: SpaceMin, fragmentName: 'SpaceMin' };
  cache.writeFragment({ ...space, data: createDummySpaceMin('s') });
  return {
    ...service,
    /** The space's comment count, and the open list's comments and count. */
    read: () => {
      const list = cache.readQuery({ query: Comments, variables: { id: 's', first: 20 } }, true);
      const held = list?.getSpaceByID?.node?.comments;
      const count = cache.readFragment(space, true)?.comments.totalCount;
      return [count, held && `${held.edges.map(({ node }) => node.id)} of ${held.totalCount}`];
    },
  };
}

async function openList(service: ReturnType<typeof open>) {
  const list = show(service.client, CommentsForSpaceContainer, { id: 's', first: 20 });
  expect(list.last).toMatchObject({ comments: [], totalCount: 0, loading: true });
  await waitFor(() => expect(list.last.loading).toBe(false));
  return list;
}

test("the list paginates, keeps duplicates, and updates the space's total", async () => {
  const service = open(null);
  const list = await openList(service);
  await waitFor(() => expect(service.read()).toEqual([3, '1,2 of 3']));
  await act(async () => {
    await Promise.all([list.last.fetchMore(), list.last.fetchMore()]);
  });
  expect(service.read()).toEqual([3, '1,2,1,3 of 3']);
  await list.last.fetchMore();
  expect(service.requests.map(({ variables }) => variables.after)).toEqual([undefined, 'c1']);
});

const input = { id: 'new', target: 'SPACE' as const, objectID: 's', text: 'hi' };
const created = { __typename: 'CommentPayload', id: 'new', node: createDummyComment('new'), userErrors: [] };

test.each([
  ['accepted', created, [4, 'new,1,2 of 4'], []],
  ['refused', { ...created, node: null, userErrors: refusal }, [3, '1,2 of 3'], refusal],
])('a new comment shows at once; %s', async (_, reply, settled, error) => {
  const service = open(reply);
  await openList(service);
  const container = show(service.client, OptimisticCommentCreateContainer, { user });
  const stages = await stagesOf(() => container.last.createComment({ input }), service.read);
  expect(stages).toEqual([[4, 'new,1,2 of 4'], settled]);
  expect(container.last.error ?? []).toMatchObject(error);
});

test('without an open list only the space takes the comment, and without a name there is none', async () => {
  const service = open(created);
  const container = show(service.client, OptimisticCommentCreateContainer, { user });
  expect(await stagesOf(() => container.last.createComment({ input }), service.read)).toEqual([
    [1, undefined],
    [1, undefined],
  ]);
  container.change({ user: { ...user, username: null } });
  await expect(container.last.createComment({ input })).rejects.toThrow();
  expect(service.requests).toHaveLength(1);
});

const deleted = { __typename: 'CommentPayload', id: '1', node: createDummyComment('1'), userErrors: null };

test.each([
  ['accepted', deleted, [2, '2 of 2']],
  ['refused', { ...deleted, node: null, userErrors: refusal }, [3, '1,2 of 3']],
  ['without a response', null, [3, '1,2 of 3']],
])('a deleted comment goes at once; %s', async (_, reply, settled) => {
  const service = open(reply);
  await openList(service);
  const container = show(service.client, OptimisticCommentDeleteContainer, { user });
  const stages = await stagesOf(() => container.last.deleteComment({ id: '1' }, 's'), service.read);
  expect(stages).toEqual([[2, '2 of 2'], settled]);

  await container.last.deleteComment({ id: '' }, 's');
  container.change({ user: null });
  await container.last.deleteComment({ id: '1' }, 's');
  expect(service.requests).toHaveLength(2);
});
