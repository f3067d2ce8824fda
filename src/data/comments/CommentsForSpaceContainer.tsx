import { NetworkStatus } from '@apollo/client';
import { useEffect, useMemo } from 'react';
import { errorOf, type RequestError } from '../client/errors';
import { useGraphQLClient } from '../client/GraphQLClientContext';
import { readRecord, writeRecord } from '../client/records';
import { useWatchedQuery } from '../client/useWatchedQuery';
import { containerOf } from '../containerOf';
import { Comments } from '../documents/comments';
import { hasNextPage, lastCursor, nodesOf } from '../lists/connections';
import type { Comment } from '../types';
import { spaceWithCommentCount } from './spaceFragments';

interface Options {
  /** The space id. */
  id: string;
  first: number;
  after?: string;
}

interface CommentList {
  comments: Comment[];
  totalCount: number;
  loading: boolean;
  /** The next page is loading. */
  fetching: boolean;
  error: RequestError;
  pageError: Error | undefined;
  fetchMore: () => Promise<void>;
  /** A failure is reported in `error`. */
  refetch: () => void;
}

export function useCommentsForSpace({ id, first, after }: Options): CommentList {
  const client = useGraphQLClient();
  const variables = useMemo(() => ({ id, first, after }), [id, first, after]);
  const { data, error, networkStatus, pageError, fetchPage, refetch } = useWatchedQuery(Comments, {
    variables,
    fetchPolicy: 'cache-and-network',
  });

  // Syncs the space's comment count, shown by feeds and overlays, with the latest response. Ignores optimistic
  // comments, which increment it themselves.
  useEffect(() => {
    if (networkStatus !== NetworkStatus.ready) return;
    const response = client.readQuery({ query: Comments, variables })?.getSpaceByID;
    const cacheID = `Space:${response?.id}`;
    const space = response && readRecord(client.cache, cacheID, spaceWithCommentCount);
    const totalCount = response?.node?.comments.totalCount ?? 0;
    if (!space || space.comments.totalCount === totalCount) return;
    writeRecord(client.cache, cacheID, spaceWithCommentCount, {
      ...space,
      comments: { ...space.comments, totalCount },
    });
  }, [client, variables, networkStatus]);

  const list = data?.getSpaceByID?.node?.comments;
  const loading = networkStatus === NetworkStatus.loading || networkStatus === NetworkStatus.setVariables;
  return {
    comments: nodesOf(list),
    totalCount: list?.totalCount ?? 0,
    loading,
    fetching: networkStatus === NetworkStatus.fetchMore,
    error: errorOf(data?.getSpaceByID, error),
    pageError,
    refetch: () => void refetch().catch(() => {}),
    fetchMore: async () => {
      if (loading) return;
      await fetchPage((cached) => {
        const comments = cached.getSpaceByID?.node?.comments;
        return hasNextPage(comments) ? { id, first, after: lastCursor(comments) } : undefined;
      }, 'all');
    },
  };
}

export const CommentsForSpaceContainer = containerOf(useCommentsForSpace);
