import { NetworkStatus } from '@apollo/client';
import { type ReactNode, useEffect, useMemo } from 'react';
import { errorOf, type RequestError } from '../client/errors';
import { useGraphQLClient } from '../client/GraphQLClientContext';
import { readRecord, writeRecord } from '../client/records';
import { useWatchedQuery } from '../client/useWatchedQuery';
import { Comments } from '../documents/comments';
import { hasNextPage, lastCursor, nodesOf } from '../lists/connections';
import type { Comment } from '../types';
import { spaceWithCommentCount } from './spaceFragments';

interface Props {
  /** Of the space. */
  id: string;
  first: number;
  after?: string;
  children: (list: {
    comments: Comment[];
    totalCount: number;
    loading: boolean;
    /** A further page is on its way. */
    fetching: boolean;
    error: RequestError;
    fetchMore: () => Promise<void>;
  }) => ReactNode;
}

export function CommentsForSpaceContainer({ id, first, after, children }: Props): ReactNode {
  const client = useGraphQLClient();
  const variables = useMemo(() => ({ id, first, after }), [id, first, after]);
  const { data, error, networkStatus, fetchPage, isFetchingPage, readHeld } = useWatchedQuery(Comments, {
    variables,
    fetchPolicy: 'cache-and-network',
  });

  // Feeds and overlays show the count that stands with the space: it follows the latest reply. Read without
  // comments that are still on their way, which add to it themselves.
  useEffect(() => {
    if (networkStatus !== NetworkStatus.ready) return;
    const reply = client.readQuery({ query: Comments, variables })?.getSpaceByID;
    const address = `Space:${reply?.id}`;
    const space = reply && readRecord(client.cache, address, spaceWithCommentCount);
    const totalCount = reply?.node?.comments.totalCount ?? 0;
    if (!space || space.comments.totalCount === totalCount) return;
    writeRecord(client.cache, address, spaceWithCommentCount, {
      ...space,
      comments: { ...space.comments, totalCount },
    });
  }, [client, variables, networkStatus]);

  const list = data?.getSpaceByID?.node?.comments;
  const loading = networkStatus === NetworkStatus.loading || networkStatus === NetworkStatus.setVariables;
  return children({
    comments: nodesOf(list),
    totalCount: list?.totalCount ?? 0,
    loading,
    fetching: networkStatus === NetworkStatus.fetchMore,
    error: errorOf(data?.getSpaceByID, error),
    fetchMore: async () => {
      if (loading || isFetchingPage()) return;
      const held = readHeld()?.getSpaceByID?.node?.comments;
      if (hasNextPage(held)) await fetchPage({ id, first, after: lastCursor(held) }, 'all');
    },
  });
}
