import type { ApolloCache } from '@apollo/client';
import { readRecord, writeRecord } from '../client/records';
import { Comments } from '../documents/comments';
import type { Comment, Edge } from '../types';
import { spaceWithCommentCount, spaceWithComments } from './spaceFragments';

type Edges = Edge<Comment>[];

/** Updates a space's comments everywhere they are cached: on the space, and in the feeds' list (first page of 20). */
export function editComments(
  cache: ApolloCache,
  spaceID: string,
  change: number,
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
        totalCount: space.comments.totalCount + change,
        edges: edit(edges),
      },
    });
  }

  const list = { query: Comments, variables: { id: spaceID, first: 20 } };
  const held = cache.readQuery(list);
  const comments = held?.getSpaceByID?.node?.comments;
  if (!held?.getSpaceByID?.node || !comments) return;
  cache.writeQuery({
    ...list,
    data: {
      ...held,
      getSpaceByID: {
        ...held.getSpaceByID,
        node: {
          ...held.getSpaceByID.node,
          comments: {
            ...comments,
            totalCount: (comments.totalCount ?? 0) + change,
            edges: edit(comments.edges),
          },
        },
      },
    },
  });
}
