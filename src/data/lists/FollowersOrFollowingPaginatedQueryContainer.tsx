import { useMemo } from 'react';
import { containerOf } from '../containerOf';
import {
  type FollowsResponse,
  type FollowsVariables,
  UserFollowers,
  UserFollowing,
} from '../documents/users';
import type { UserFilters } from '../schema';
import type { User } from '../types';
import { createPaging, nodesOf } from './connections';
import { useFeed } from './FeedQuery';
import { splitLoading } from './searches';

type FollowType = 'followers' | 'following';

const listOf = (type: FollowType) => (cached: FollowsResponse) => cached.getUsers?.edges[0]?.node[type];

const pagingOf = (type: FollowType) =>
  createPaging(listOf(type), (after, variables: FollowsVariables) => ({
    ...variables,
    [`${type}Filters`]: { ...variables[`${type}Filters`], after },
  }));

const PAGING = { followers: pagingOf('followers'), following: pagingOf('following') };

interface Options {
  type: FollowType;
  /** The id of the user whose follows are shown. */
  id: string;
  variables: UserFilters;
}

interface FollowList {
  error: Error | undefined;
  pageError: Error | undefined;
  refetch: () => void;
  loading: boolean;
  fetching: boolean;
  fetchMore: () => void;
  hasNextPage: boolean;
  users: User[];
}

/** Loads a user's followers or followed users. */
export function useFollowList({ type, id, variables }: Options): FollowList {
  const queryVariables = useMemo(
    (): FollowsVariables => ({ userFilters: { ids: [id] }, [`${type}Filters`]: { ...variables } }),
    [type, id, variables],
  );
  const { data, error, pageError, refetch, fetchMore, hasMoreData, ...feed } = useFeed({
    ...PAGING[type],
    query: type === 'followers' ? UserFollowers : UserFollowing,
    variables: queryVariables,
    fetchPolicy: 'cache-and-network',
  });
  return {
    error,
    pageError,
    refetch,
    ...splitLoading(feed),
    fetchMore,
    hasNextPage: hasMoreData,
    users: nodesOf(data && listOf(type)(data)),
  };
}

export const FollowersOrFollowingPaginatedQueryContainer = containerOf(useFollowList);
