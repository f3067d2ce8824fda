import { NetworkStatus, type TypedDocumentNode } from '@apollo/client';
import type { ReactNode } from 'react';
import { errorOf, hasUserErrors, type RequestError } from '../client/errors';
import { isRefusal, useRepeatedRead } from '../client/useRepeatedRead';
import { useWatchedQuery, type WatchOptions } from '../client/useWatchedQuery';
import { containerOf } from '../containerOf';
import {
  SpaceByID,
  Spaces,
  type SpacesResponse,
  SpacesTotalCount,
  type SpacesVariables,
} from '../documents/spaces';
import { hasNextPage, lastCursor, nodesOf, withFilterCursor, withoutDeleted } from '../lists/connections';
import type { SpaceFilters } from '../schema';
import type { Payload, Space, SpaceBase, SpaceMin, UserError } from '../types';

type ByIDResponse<T> = { getSpaceByID: Payload<T> | null };

interface SpaceByIDOptions<T extends SpaceBase> {
  spaceID: string | null | undefined;
  /** Pass `SpaceMinByID` to select fewer fields. */
  query?: TypedDocumentNode<ByIDResponse<T>, { id: string }>;
}

interface SpaceByIDResult<T> {
  error: RequestError;
  loading: boolean;
  data?: ByIDResponse<T>;
  space: T | undefined;
  /** The last request failed without a response. It is repeated until there is one. */
  hasNoResponse: boolean;
  refetch: () => void;
}

export function useSpaceByID<T extends SpaceBase = Space>({
  spaceID,
  query = SpaceByID as unknown as TypedDocumentNode<ByIDResponse<T>, { id: string }>,
}: SpaceByIDOptions<T>): SpaceByIDResult<T> {
  const id = typeof spaceID === 'string' ? spaceID : '';
  const { data, error, loading, refetch } = useWatchedQuery(query, {
    variables: { id },
    fetchPolicy: 'cache-and-network',
    skip: !id,
  });
  const hasNoResponse = error !== undefined && !isRefusal(error);
  const request = { hasNoResponse, refetch: () => void refetch().catch(() => {}) };
  useRepeatedRead(query, { id }, { skip: !hasNoResponse, onRefused: request.refetch });
  if (!id) return { ...request, error: 'spaceID is undefined or null', loading: false, space: undefined };
  return {
    ...request,
    error: errorOf(data?.getSpaceByID, error),
    loading,
    data,
    space: data?.getSpaceByID?.node ?? undefined,
  };
}

export function SpaceByIDContainer<T extends SpaceBase = Space>({
  children,
  ...options
}: SpaceByIDOptions<T> & { children: (result: SpaceByIDResult<T>) => ReactNode }): ReactNode {
  return children(useSpaceByID(options));
}

interface SpaceByIDQueryProps extends Pick<WatchOptions<{ id: string }>, 'fetchPolicy' | 'errorPolicy'> {
  variables: { id: string };
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    networkStatus: NetworkStatus;
    userErrors: UserError[] | null | undefined;
    refetch: () => void;
    space: Space | null;
  }) => ReactNode;
}

export function SpaceByIDQuery({ children, ...options }: SpaceByIDQueryProps): ReactNode {
  const { data, error, loading, networkStatus, refetch } = useWatchedQuery(SpaceByID, options);
  const payload = data?.getSpaceByID;
  return children({
    error,
    loading,
    networkStatus,
    userErrors: hasUserErrors(payload) ? payload?.userErrors : null,
    refetch: () => void refetch().catch(() => {}),
    space: payload?.node ?? null,
  });
}

// A list without filters is neither requested nor cached.
const NO_FILTERS: SpacesVariables = { filters: {} };

interface SpacesOptions extends Pick<WatchOptions<SpacesVariables>, 'fetchPolicy'> {
  variables?: { filters?: SpaceFilters } | null;
  retainDeletedSpaces?: boolean;
}

interface SpacesResult {
  /** No cached data and no response yet. */
  isFirstFetch: boolean;
  error: Error | undefined;
  loading: boolean;
  data: SpacesResponse | null | undefined;
  spaces: SpaceMin[];
  fetchMore: () => void;
  refetch: () => void;
  fetchingMore: boolean;
  pageError: Error | undefined;
  hasMore: boolean;
}

export function useSpaces({
  variables,
  fetchPolicy,
  retainDeletedSpaces = false,
}: SpacesOptions): SpacesResult {
  const filters = variables?.filters;
  const queryVariables = filters ? { ...variables, filters } : NO_FILTERS;
  const watched = useWatchedQuery(Spaces, { variables: queryVariables, fetchPolicy, skip: !filters });
  const { data, error, loading, networkStatus } = watched;
  const noop = () => {};
  if (!filters) {
    return {
      isFirstFetch: false,
      error: undefined,
      loading: false,
      data: undefined,
      spaces: nodesOf<SpaceMin>(null),
      fetchMore: noop,
      refetch: noop,
      fetchingMore: false,
      pageError: undefined,
      hasMore: false,
    };
  }

  const list = data?.getSpaces;
  const hasMore = hasNextPage(list);
  const spaces = nodesOf(list);
  return {
    isFirstFetch: !data,
    error,
    loading,
    data: data ?? null,
    spaces: retainDeletedSpaces ? spaces : withoutDeleted(spaces),
    fetchMore: () => {
      if (loading) return;
      // A failure is reported in `pageError`.
      watched
        .fetchPage(({ getSpaces: cached }) =>
          hasNextPage(cached) ? withFilterCursor(lastCursor(cached), queryVariables) : undefined,
        )
        .catch(noop);
    },
    refetch: () => void watched.refetch().catch(noop),
    fetchingMore: networkStatus === NetworkStatus.fetchMore,
    pageError: watched.pageError,
    hasMore,
  };
}

export const SpacesContainer = containerOf(useSpaces);

interface TotalCountOptions extends Pick<SpacesOptions, 'variables' | 'fetchPolicy'> {}

interface TotalCountResult {
  error: Error | undefined;
  loading: boolean;
  data: { getSpaces: { totalCount: number } | null } | undefined;
  totalCount: number;
}

export function useSpacesTotalCount({ variables, fetchPolicy }: TotalCountOptions): TotalCountResult {
  const filters = variables?.filters;
  const sent = filters ? { ...variables, filters } : NO_FILTERS;
  const { data, error, loading } = useWatchedQuery(SpacesTotalCount, {
    variables: sent,
    fetchPolicy,
    skip: !filters,
  });
  useRepeatedRead(SpacesTotalCount, sent, { skip: !error || isRefusal(error) });
  if (!filters) return { error: undefined, loading: false, data: undefined, totalCount: 0 };
  return { error, loading, data, totalCount: data?.getSpaces?.totalCount ?? 0 };
}

export const SpacesTotalCountContainer = containerOf(useSpacesTotalCount);
