import { NetworkStatus } from '@apollo/client';
import { type ReactNode, useMemo } from 'react';
import { type FollowsReply, type FollowsVariables, UserFollowers, UserFollowing } from '../documents/users';
import type { UserFilters } from '../inputs';
import type { User } from '../types';
import { nodesOf, pagingThrough } from './connections';
import { useFeed } from './FeedQuery';

type FollowType = 'followers' | 'following';

const listOf = (type: FollowType) => (held: FollowsReply) => held.getUsers?.edges[0]?.node[type];

const pagingOf = (type: FollowType) =>
  pagingThrough(listOf(type), (after, variables: FollowsVariables) => ({
    ...variables,
    [`${type}Filters`]: { ...variables[`${type}Filters`], after },
  }));

const PAGING = { followers: pagingOf('followers'), following: pagingOf('following') };

interface Props {
  type: FollowType;
  /** Of the user whose follows are shown. */
  id: string;
  variables: UserFilters;
  children: (list: {
    error: Error | undefined;
    loading: boolean;
    fetching: boolean;
    fetchMore: () => void;
    hasNextPage: boolean;
    users: User[];
  }) => ReactNode;
}

/** The people who follow a user, or whom the user follows. */
export function FollowersOrFollowingPaginatedQueryContainer({
  type,
  id,
  variables,
  children,
}: Props): ReactNode {
  const all = useMemo(
    (): FollowsVariables => ({ userFilters: { ids: [id] }, [`${type}Filters`]: { ...variables } }),
    [type, id, variables],
  );
  const { data, error, networkStatus, fetchMore, hasMoreData } = useFeed({
    ...PAGING[type],
    query: type === 'followers' ? UserFollowers : UserFollowing,
    variables: all,
    fetchPolicy: 'cache-and-network',
  });
  return children({
    error,
    loading: networkStatus === NetworkStatus.loading,
    fetching: networkStatus === NetworkStatus.fetchMore,
    fetchMore,
    hasNextPage: hasMoreData,
    users: nodesOf(data && listOf(type)(data)),
  });
}
