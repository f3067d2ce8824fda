import { ApolloClient, ApolloLink } from '@apollo/client';
import { of } from 'rxjs';
import { appendingPage, createCache } from '../src/data/client/createCache';
import { cacheUpdater } from '../src/data/client/records';
import { LikeCreate } from '../src/data/documents/likes';
import { Spaces } from '../src/data/documents/spaces';
import { createDummyLike, createDummySpaceMin } from '../src/data/dummyCreators';
import { editLikeSite, updateLikeSiteWithLike } from '../src/data/likes/likeEdits';
import type { SpaceMin } from '../src/data/types';
import { type Cost, type Figure, time, timeAsync } from './Figure';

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

const likePayload = (id: string) => ({
  likeCreate: { __typename: 'LikePayload', id, node: createDummyLike(id), userErrors: null },
});

/** A watched list, and a service that responds to likes immediately. */
function openList() {
  const client = new ApolloClient({
    cache: createCache(),
    link: new ApolloLink(() => of({ data: likePayload('l') })),
  });
  client.writeQuery({ ...list, data: page(0, HELD) });
  let shown = () => {};
  client.watchQuery(list).subscribe(() => shown());
  /** Resolves when the watched query emits again. */
  const redraw = () =>
    new Promise<void>((resolve) => {
      shown = resolve;
    });
  return { client, redraw };
}

async function mergePage(): Promise<Cost> {
  const { client, redraw } = openList();
  let next = HELD;
  const ms = await timeAsync(async () => {
    const drawn = redraw();
    client.writeQuery({ ...list, data: page(next, PAGE), extensions: appendingPage('new') } as never);
    next += PAGE;
    await drawn;
  });

  let held = page(0, HELD).getSpaces.edges;
  const floorMs = time(() => {
    const ids = new Set(held.map((edge) => edge.node.id));
    held = [...held, ...page(held.length, PAGE).getSpaces.edges.filter((edge) => !ids.has(edge.node.id))];
  });
  return { ms, floorMs };
}

async function like(): Promise<Cost> {
  const { client, redraw } = openList();
  let next = 0;
  const ms = await timeAsync(async () => {
    const space = createDummySpaceMin(next++);
    const drawn = redraw();
    const confirmed = client.mutate({
      mutation: LikeCreate,
      optimisticResponse: likePayload('-1'),
      update: cacheUpdater<ReturnType<typeof likePayload>>((cache, { likeCreate }) =>
        editLikeSite(cache, space, (held) => updateLikeSiteWithLike(held, { likeCreate })),
      ),
    });
    await drawn;
    await confirmed;
  });

  let spaces: SpaceMin[] = page(0, HELD).getSpaces.edges.map((edge) => edge.node);
  const liked = (id: string, myLikeID: string) =>
    spaces.map((held) =>
      held.id === id
        ? { ...held, myLikeID, likes: { ...held.likes, totalCount: held.likes.totalCount + 1 } }
        : held,
    );
  const floorMs = time(() => {
    liked('1', '-1');
    spaces = liked('1', 'l');
  });
  return { ms, floorMs };
}

export const figures: Figure[] = [
  { name: `data: a page of ${PAGE} arrives in a list of ${HELD} spaces`, run: mergePage },
  { name: `data: a like on one of ${HELD} spaces, until it is confirmed`, run: like },
];
