import { NetworkStatus, type TypedDocumentNode } from '@apollo/client';
import type { ReactNode } from 'react';
import { errorOf, hasUserErrors, type RequestError } from '../client/errors';
import { useWatchedQuery, type WatchOptions } from '../client/useWatchedQuery';
import {
  SpaceByID,
  Spaces,
  type SpacesReply,
  SpacesTotalCount,
  type SpacesVariables,
} from '../documents/spaces';
import type { SpaceFilters } from '../inputs';
import { afterInFilters, hasNextPage, lastCursor, nodesOf, withoutDeleted } from '../lists/connections';
import type { Payload, Space, SpaceBase, SpaceMin, UserError } from '../types';

type ByIDReply<T> = { getSpaceByID: Payload<T> | null };

interface SpaceByIDProps<T extends SpaceBase> {
  spaceID: string | null | undefined;
  /** `SpaceMinByID` for the short record. */
  query?: TypedDocumentNode<ByIDReply<T>, { id: string }>;
  children: (args: {
    error: RequestError;
    loading: boolean;
    data?: ByIDReply<T>;
    space: T | undefined;
  }) => ReactNode;
}

export function SpaceByIDContainer<T extends SpaceBase = Space>({
  spaceID,
  query = SpaceByID as unknown as TypedDocumentNode<ByIDReply<T>, { id: string }>,
  children,
}: SpaceByIDProps<T>): ReactNode {
  const id = typeof spaceID === 'string' ? spaceID : '';
  const { data, error, loading } = useWatchedQuery(query, {
    variables: { id },
    fetchPolicy: 'cache-and-network',
    skip: !id,
  });
  if (!id) return children({ error: 'spaceID is undefined or null', loading: false, space: undefined });
  return children({
    error: errorOf(data?.getSpaceByID, error),
    loading,
    data,
    space: data?.getSpaceByID?.node ?? undefined,
  });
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

// A list without filters is none: it is neither asked for nor held.
const NO_FILTERS: SpacesVariables = { filters: {} };

interface SpacesProps extends Pick<WatchOptions<SpacesVariables>, 'fetchPolicy'> {
  variables?: { filters?: SpaceFilters } | null;
  retainDeletedSpaces?: boolean;
  children: (args: {
    /** Nothing is held and no reply has come yet. */
    isFirstFetch: boolean;
    error: Error | undefined;
    loading: boolean;
    data: SpacesReply | null | undefined;
    spaces: SpaceMin[];
    fetchMore: () => void;
    refetch: () => void;
    fetchingMore: boolean;
    hasMore: boolean;
  }) => ReactNode;
}

export function SpacesContainer({
  variables,
  fetchPolicy,
  retainDeletedSpaces = false,
  children,
}: SpacesProps): ReactNode {
  const filters = variables?.filters;
  const all = filters ? { ...variables, filters } : NO_FILTERS;
  const watched = useWatchedQuery(Spaces, { variables: all, fetchPolicy, skip: !filters });
  const { data, error, loading, networkStatus } = watched;
  const nothing = () => {};
  if (!filters) {
    return children({
      isFirstFetch: false,
      error: undefined,
      loading: false,
      data: undefined,
      spaces: [],
      fetchMore: nothing,
      refetch: nothing,
      fetchingMore: false,
      hasMore: false,
    });
  }

  const list = data?.getSpaces;
  const hasMore = hasNextPage(list);
  const spaces = nodesOf(list);
  return children({
    isFirstFetch: !data,
    error,
    loading,
    data: data ?? null,
    spaces: retainDeletedSpaces ? spaces : withoutDeleted(spaces),
    fetchMore: () => {
      if (hasMore && !loading) watched.fetchPage(afterInFilters(lastCursor(list), all)).catch(nothing);
    },
    refetch: () => void watched.refetch().catch(nothing),
    fetchingMore: networkStatus === NetworkStatus.fetchMore,
    hasMore,
  });
}

interface TotalCountProps extends Pick<SpacesProps, 'variables' | 'fetchPolicy'> {
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    data: { getSpaces: { totalCount: number } | null } | undefined;
    totalCount: number;
  }) => ReactNode;
}

export function SpacesTotalCountContainer({ variables, fetchPolicy, children }: TotalCountProps): ReactNode {
  const filters = variables?.filters;
  const { data, error, loading } = useWatchedQuery(SpacesTotalCount, {
    variables: filters ? { ...variables, filters } : NO_FILTERS,
    fetchPolicy,
    skip: !filters,
  });
  if (!filters) return children({ error: undefined, loading: false, data: undefined, totalCount: 0 });
  return children({ error, loading, data, totalCount: data?.getSpaces?.totalCount ?? 0 });
}
