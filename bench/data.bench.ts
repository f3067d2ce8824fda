import type { ApolloCache } from '@apollo/client';
import { appendingPage, createCache } from '../src/data/client/createCache';
import { Spaces } from '../src/data/documents/spaces';
import { createDummyLike, createDummySpaceMin } from '../src/data/dummyCreators';
import { editLikeSite, updateLikeSiteWithLike, updateSiteWithUnlike } from '../src/data/likes/likeEdits';
import type { SpaceMin } from '../src/data/types';
import { type Cost, type Figure, time } from './Figure';

const HELD = 1000;
const PAGE = 20;

const list = { query: Spaces, variables: { filters: { first: PAGE } } };

const page = (from: number, count: number) => ({
  getSpaces: {
    __typename: 'SpaceConnection',
    edges: Array.from({ length: count }, (_, index) => ({
      __typename: 'SpaceEdge',
      cursor: String(from + index),
      node: createDummySpaceMin(from + index),
    })),
    pageInfo: { __typename: 'PageInfo' as const, hasPreviousPage: false, hasNextPage: true },
  },
});

/** A cache with a list that a screen shows. */
function openList(): ApolloCache {
  const cache = createCache();
  cache.writeQuery({ ...list, data: page(0, HELD) });
  cache.watch({ ...list, optimistic: true, immediate: true, callback: () => {} });
  return cache;
}

function mergePage(): Cost {
  const cache = openList();
  let next = HELD;
  const ms = time(() => {
    cache.writeQuery({ ...list, data: page(next, PAGE), extensions: appendingPage('new') } as never);
    next += PAGE;
  });

  let held = page(0, HELD).getSpaces.edges;
  const floorMs = time(() => {
    const ids = new Set(held.map((edge) => edge.node.id));
    held = [...held, ...page(held.length, PAGE).getSpaces.edges.filter((edge) => !ids.has(edge.node.id))];
  });
  return { ms, floorMs };
}

function like(): Cost {
  const cache = openList();
  const space = createDummySpaceMin(HELD / 2);
  const likeCreate = { id: 'l', node: createDummyLike('l') };
  const ms = time(() => {
    cache.batch({
      update: () => editLikeSite(cache, space, (held) => updateLikeSiteWithLike(held, { likeCreate })),
    });
    cache.batch({
      update: () => editLikeSite(cache, space, (held) => updateSiteWithUnlike(held, { likeDelete: {} })),
    });
  });

  let spaces: SpaceMin[] = page(0, HELD).getSpaces.edges.map((edge) => edge.node);
  const liked = (myLikeID: string | null, change: number) =>
    spaces.map((held) =>
      held.id === space.id
        ? { ...held, myLikeID, likes: { ...held.likes, totalCount: held.likes.totalCount + change } }
        : held,
    );
  const floorMs = time(() => {
    spaces = liked('l', 1);
    spaces = liked(null, -1);
  });
  return { ms: ms / 2, floorMs: floorMs / 2 };
}

export const figures: Figure[] = [
  { name: `data: merge a page of ${PAGE} into a list of ${HELD} spaces`, run: mergePage },
  { name: `data: a like on one of ${HELD} spaces`, run: like },
];
