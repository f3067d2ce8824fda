import { NetworkStatus, type OperationVariables, type TypedDocumentNode } from '@apollo/client';
import type { ReactNode } from 'react';
import { useWatchedQuery, type WatchOptions } from '../client/useWatchedQuery';
import { convertToNullable } from '../convertToNullable';

/** Extends Apollo's network statuses: the initial load is in flight while cached data is shown. */
const LOADING_OVER_CACHED_DATA = 1000;

export interface FeedOptions<Data, Variables>
  extends Pick<WatchOptions<Variables>, 'fetchPolicy' | 'errorPolicy' | 'skip'> {
  query: TypedDocumentNode<Data, Variables>;
  variables: Variables;
  /** The cursor after which the next page starts. */
  getNextCursor: (cached: Data) => string;
  checkHasMoreData: (cached: Data) => boolean;
  constructFetchMoreVariables: (cursor: string, variables: Variables, cached: Data) => Variables;
}

export interface Feed<Data> {
  data: Data | null;
  networkStatus: number;
  refetch: () => void;
  error: Error | undefined;
  /** The error of the last `fetchMore`. The next call retries. */
  pageError: Error | undefined;
  loading: boolean;
  fetchMore: () => void;
  hasMoreData: boolean;
}

/** Paginates a list, so that screens do not deal with cursors. */
export function useFeed<Data, Variables extends OperationVariables>({
  query,
  variables,
  fetchPolicy,
  errorPolicy,
  skip,
  getNextCursor,
  checkHasMoreData,
  constructFetchMoreVariables,
}: FeedOptions<Data, Variables>): Feed<Data> {
  const watched = useWatchedQuery(query, { variables, fetchPolicy, errorPolicy, skip });
  const data = convertToNullable(watched.data) ?? null;
  const hasMoreData = data !== null && checkHasMoreData(data);
  const isLoadingOverCachedData =
    data !== null && fetchPolicy === 'cache-and-network' && watched.networkStatus === NetworkStatus.loading;

  return {
    data,
    networkStatus: isLoadingOverCachedData ? LOADING_OVER_CACHED_DATA : watched.networkStatus,
    // Failures are reported in `error` and `pageError`.
    refetch: () => void watched.refetch().catch(() => {}),
    fetchMore: () => {
      const nextVariables = (cached: Data) =>
        checkHasMoreData(cached)
          ? constructFetchMoreVariables(getNextCursor(cached), variables, cached)
          : undefined;
      watched.fetchPage(nextVariables).catch(() => {});
    },
    pageError: watched.pageError,
    error: watched.error,
    loading: watched.loading,
    hasMoreData,
  };
}

/** Render-prop version of `useFeed`. */
export function FeedQuery<Data, Variables extends OperationVariables>({
  children,
  ...options
}: FeedOptions<Data, Variables> & { children: (feed: Feed<Data>) => ReactNode }): ReactNode {
  return children(useFeed(options));
}
