import type { ApolloCache } from '@apollo/client';
import { readRecord, writeRecord } from '../client/records';
import { Comments } from '../documents/comments';
import type { Comment, Edge } from '../types';
import { spaceWithCommentCount, spaceWithComments } from './spaceFragments';

type Edges = Edge<Comment>[];

/** The feeds' list of a space's comments: the first page of 20. */
const listOf = (spaceID: string) => ({ query: Comments, variables: { id: spaceID, first: 20 } });

export const readCachedList = (cache: ApolloCache, spaceID: string) =>
  cache.readQuery(listOf(spaceID))?.getSpaceByID?.node?.comments;

/** Updates a space's comments everywhere they are cached: on the space, and in the feeds' list. */
export function updateCachedComments(
  cache: ApolloCache,
  spaceID: string,
  countDelta: number,
  edit: (edges: Edges) => Edges,
): void {
  const cacheID = `Space:${spaceID}`;
  const space =
    readRecord(cache, cacheID, spaceWithComments) ?? readRecord(cache, cacheID, spaceWithCommentCount);
  if (space) {
    const edges = 'edges' in space.comments ? (space.comments.edges as Edges) : [];
    writeRecord(cache, cacheID, spaceWithComments, {
      __typename: 'Space',
      comments: {
        __typename: 'CommentConnection',
        totalCount: space.comments.totalCount + countDelta,
        edges: edit(edges),
      },
    });
  }

  const list = listOf(spaceID);
  const cached = cache.readQuery(list);
  const comments = cached?.getSpaceByID?.node?.comments;
  if (!cached?.getSpaceByID?.node || !comments) return;
  cache.writeQuery({
    ...list,
    data: {
      ...cached,
      getSpaceByID: {
        ...cached.getSpaceByID,
        node: {
          ...cached.getSpaceByID.node,
          comments: {
            ...comments,
            totalCount: (comments.totalCount ?? 0) + countDelta,
            edges: edit(comments.edges),
          },
        },
      },
    },
  });
}
