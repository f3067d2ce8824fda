import { ApolloClient, ApolloLink } from '@apollo/client';
import { of } from 'rxjs';
import { appendingPage, createCache } from '../src/data/client/createCache';
import { cacheUpdater } from '../src/data/client/records';
import { LikeCreate } from '../src/data/documents/likes';
import { Spaces } from '../src/data/documents/spaces';
import { createDummyLike, createDummySpaceMin } from '../src/data/dummyCreators';
import { editLikeSite, updateLikeSiteWithLike } from '../src/data/likes/likeEdits';
import type { SpaceMin } from '../src/data/types';
import { type Benchmark, type Measurement, time, timeAsync } from './Benchmark';

const CACHED = 1000;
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

const likePayload = (id: string) => ({
  likeCreate: { __typename: 'LikePayload', id, node: createDummyLike(id), userErrors: null },
});

/** A watched list, and a service that responds to likes immediately. */
function openList() {
  const client = new ApolloClient({
    cache: createCache(),
    link: new ApolloLink(() => of({ data: likePayload('l') })),
  });
  client.writeQuery({ ...list, data: page(0, CACHED) });
  let onUpdate = () => {};
  client.watchQuery(list).subscribe(() => onUpdate());
  /** Resolves when the watched query emits again. */
  const nextUpdate = () =>
    new Promise<void>((resolve) => {
      onUpdate = resolve;
    });
  return { client, nextUpdate };
}

async function mergePage(): Promise<Measurement> {
  const { client, nextUpdate } = openList();
  let next = CACHED;
  const ms = await timeAsync(async () => {
    const updated = nextUpdate();
    client.writeQuery({ ...list, data: page(next, PAGE), extensions: appendingPage('new') } as never);
    next += PAGE;
    await updated;
  });

  let cached = page(0, CACHED).getSpaces.edges;
  const baselineMs = time(() => {
    const ids = new Set(cached.map((edge) => edge.node.id));
    cached = [
      ...cached,
      ...page(cached.length, PAGE).getSpaces.edges.filter((edge) => !ids.has(edge.node.id)),
    ];
  });
  return { ms, baselineMs };
}

async function like(): Promise<Measurement> {
  const { client, nextUpdate } = openList();
  let next = 0;
  const ms = await timeAsync(async () => {
    const space = createDummySpaceMin(next++);
    const updated = nextUpdate();
    const confirmed = client.mutate({
      mutation: LikeCreate,
      optimisticResponse: likePayload('-1'),
      update: cacheUpdater<ReturnType<typeof likePayload>>((cache, { likeCreate }) =>
        editLikeSite(cache, space, (cached) => updateLikeSiteWithLike(cached, { likeCreate })),
      ),
    });
    await updated;
    await confirmed;
  });

  let spaces: SpaceMin[] = page(0, CACHED).getSpaces.edges.map((edge) => edge.node);
  const liked = (id: string, myLikeID: string) =>
    spaces.map((cached) =>
      cached.id === id
        ? { ...cached, myLikeID, likes: { ...cached.likes, totalCount: cached.likes.totalCount + 1 } }
        : cached,
    );
  const baselineMs = time(() => {
    liked('1', '-1');
    spaces = liked('1', 'l');
  });
  return { ms, baselineMs };
}

export const benchmarks: Benchmark[] = [
  { name: `data: a page of ${PAGE} arrives in a list of ${CACHED} spaces`, run: mergePage },
  { name: `data: a like on one of ${CACHED} spaces, until it is confirmed`, run: like },
];
