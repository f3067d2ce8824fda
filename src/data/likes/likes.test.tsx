import { expect, test } from 'vitest';
import { Comment, Space, SpaceMin } from '../documents/fragments';
import {
  createDummyComment,
  createDummyLike,
  createDummySpace,
  createDummySpaceMin,
  createDummyUserFragment,
} from '../dummyCreators';
import { mockService, readMutationStages, renderContainer } from '../testing/mockService';
import type { LikeSite } from '../types';
import { LikeCreateContainer, LikeDeleteContainer } from './likeContainers';
import { makeLikeSiteFragment, makeLikeSiteMinFragment } from './likeSiteFragments';

const creator = createDummyUserFragment('viewer');
const like = createDummyLike('l', creator);
const payload = (fields: object) => ({
  __typename: 'LikePayload',
  id: 'l',
  node: like,
  userErrors: [],
  ...fields,
});
const errorPayload = payload({
  node: null,
  userErrors: [{ __typename: 'UserError', message: 'no', field: null }],
});

function setUp(site: LikeSite, fragment: typeof Space | typeof SpaceMin | typeof Comment, response: object) {
  const service = mockService(() => ({ likeCreate: response, likeDelete: response }));
  const { cache } = service.client;
  const id = `${site.__typename}:${site.id}`;
  cache.writeFragment({
    id,
    fragment,
    fragmentName: fragment === Comment ? 'Comment' : fragment === Space ? 'Space' : 'SpaceMin',
    data: site as never,
  });
  return {
    ...service,
    /** The viewer's like id, the count and the like ids. */
    read: () => {
      const full = cache.readFragment({ id, fragment: makeLikeSiteFragment(site.__typename) }, true);
      const cached =
        full ?? cache.readFragment({ id, fragment: makeLikeSiteMinFragment(site.__typename) }, true);
      return [
        cached?.myLikeID,
        cached?.likes.totalCount,
        full?.likes.edges?.map(({ node }) => node.id).join(),
      ];
    },
  };
}

const space = createDummySpace('s');
const liked = {
  ...space,
  myLikeID: 'l',
  likes: { ...space.likes, totalCount: 1, edges: [{ __typename: 'LikeEdge', cursor: '', node: like }] },
};

test.each<[string, LikeSite, typeof Space | typeof SpaceMin | typeof Comment, object, unknown[], unknown[]]>([
  ['a space with its likes', space, Space, payload({}), ['-1', 1, '-1'], ['l', 1, 'l']],
  ['a space in a list', createDummySpaceMin('s'), SpaceMin, payload({}), ['-1', 1, '-1'], ['l', 1, 'l']],
  ['a comment', createDummyComment('c'), Comment, payload({}), ['-1', 1, '-1'], ['l', 1, 'l']],
  ['an already liked space', liked, Space, payload({}), ['l', 1, 'l'], ['l', 1, 'l']],
  ['a rejected request', space, Space, errorPayload, ['-1', 1, '-1'], [null, 0, '']],
])('liking: %s', async (_, site, fragment, response, optimistic, settled) => {
  const { client, requests, read } = setUp(site, fragment, response);
  const container = renderContainer(client, LikeCreateContainer, { creator });
  expect(await readMutationStages(() => container.last.createLike(site), read)).toEqual([
    optimistic,
    settled,
  ]);
  expect(requests[0]?.variables.input).toMatchObject({
    target: site.__typename.toUpperCase(),
    objectID: site.id,
  });
});

test.each<[string, LikeSite, object, unknown[], unknown[]]>([
  ['a liked space', liked, payload({ node: null }), ['-2', 0, ''], [null, 0, '']],
  ['a space that is not liked', space, payload({ node: null }), [null, 0, ''], [null, 0, '']],
  ['a rejected request', liked, errorPayload, ['-2', 0, ''], ['l', 1, 'l']],
])('unliking: %s', async (_, site, response, optimistic, settled) => {
  const { client, read } = setUp(site, Space, response);
  const container = renderContainer(client, LikeDeleteContainer, {});
  expect(await readMutationStages(() => container.last.deleteLike(site), read)).toEqual([
    optimistic,
    settled,
  ]);
});

test('ignores further mutations while one is pending', async () => {
  const { client, requests } = mockService(() => ({}));
  const likes = renderContainer(client, LikeCreateContainer, { creator });
  const unlikes = renderContainer(client, LikeDeleteContainer, {});
  for (const myLikeID of ['-1', '-2']) {
    await expect(likes.last.createLike({ ...space, myLikeID })).rejects.toThrow();
    await expect(unlikes.last.deleteLike({ ...space, myLikeID })).rejects.toThrow();
  }
  expect(requests).toEqual([]);
});
