import { expect, test } from 'vitest';
import { Comment, Space, SpaceMin } from '../documents/fragments';
import {
  createDummyComment,
  createDummyLike,
  createDummySpace,
  createDummySpaceMin,
  createDummyUserFragment,
} from '../dummyCreators';
import { serve, show, stagesOf } from '../testing/serve';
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
const refused = payload({
  node: null,
  userErrors: [{ __typename: 'UserError', message: 'no', field: null }],
});

function hold(site: LikeSite, fragment: typeof Space | typeof SpaceMin | typeof Comment, reply: object) {
  const service = serve(() => ({ likeCreate: reply, likeDelete: reply }));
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
    /** The viewer's like, the count and the likes themselves. */
    read: () => {
      const full = cache.readFragment({ id, fragment: makeLikeSiteFragment(site.__typename) }, true);
      const held =
        full ?? cache.readFragment({ id, fragment: makeLikeSiteMinFragment(site.__typename) }, true);
      return [held?.myLikeID, held?.likes.totalCount, full?.likes.edges?.map(({ node }) => node.id).join()];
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
  ['what is liked already', liked, Space, payload({}), ['l', 1, 'l'], ['l', 1, 'l']],
  ['a refusal', space, Space, refused, ['-1', 1, '-1'], [null, 0, '']],
])('liking: %s', async (_, site, fragment, reply, expected, settled) => {
  const { client, requests, read } = hold(site, fragment, reply);
  const container = show(client, LikeCreateContainer, { creator });
  expect(await stagesOf(() => container.last.createLike(site), read)).toEqual([expected, settled]);
  expect(requests[0]?.variables.input).toMatchObject({
    target: site.__typename.toUpperCase(),
    objectID: site.id,
  });
});

test.each<[string, LikeSite, object, unknown[], unknown[]]>([
  ['a liked space', liked, payload({ node: null }), ['-2', 0, ''], [null, 0, '']],
  ['what is not liked', space, payload({ node: null }), [null, 0, ''], [null, 0, '']],
  ['a refusal', liked, refused, ['-2', 0, ''], ['l', 1, 'l']],
])('unliking: %s', async (_, site, reply, expected, settled) => {
  const { client, read } = hold(site, Space, reply);
  const container = show(client, LikeDeleteContainer, {});
  expect(await stagesOf(() => container.last.deleteLike(site), read)).toEqual([expected, settled]);
});

test('ignores further mutations while one is pending', async () => {
  const { client, requests } = serve(() => ({}));
  const likes = show(client, LikeCreateContainer, { creator });
  const unlikes = show(client, LikeDeleteContainer, {});
  for (const myLikeID of ['-1', '-2']) {
    await expect(likes.last.createLike({ ...space, myLikeID })).rejects.toThrow();
    await expect(unlikes.last.deleteLike({ ...space, myLikeID })).rejects.toThrow();
  }
  expect(requests).toEqual([]);
});
