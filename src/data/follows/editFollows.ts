import type { ApolloCache } from '@apollo/client';
import { holdsUser, readRecord, writeRecord } from '../client/records';
import { UserSubscriptionInfo } from '../documents/fragments';
import { gql } from '../documents/gql';
import type { Edge, UserList, UserSubscription, UserSubscriptionInfo as UserWithFollows } from '../types';

type Person = Pick<UserSubscription, 'id' | 'mySubscriptionID'>;

const userFollow = gql<UserSubscription>('fragment myUser on User { __typename id mySubscriptionID }');

const nobody: UserList = { __typename: 'UserConnection', totalCount: 0, edges: [] };

function withPerson(list: UserList, { id, mySubscriptionID }: Person): UserList {
  const totalCount = list.totalCount + 1;
  const edge: Edge<UserSubscription> = {
    __typename: 'UserEdge',
    cursor: String(totalCount),
    node: { __typename: 'User', id, mySubscriptionID },
  };
  return { ...list, totalCount, edges: [...list.edges, edge] };
}

const withoutPerson = (list: UserList, id: string): UserList => ({
  ...list,
  totalCount: list.totalCount - 1,
  edges: list.edges.filter((edge) => edge.node.id !== id),
});

/** Of someone in the list, tells that the viewer does not follow them. */
const unfollowedIn = (list: UserList, id: string): UserList => ({
  ...list,
  edges: list.edges.map((edge) =>
    edge.node.id === id ? { ...edge, node: { ...edge.node, mySubscriptionID: null } } : edge,
  ),
});

const readUser = (cache: ApolloCache, id: string) => readRecord(cache, `User:${id}`, UserSubscriptionInfo);

type Follows = Pick<UserWithFollows, 'followers' | 'following'>;

/** Nothing when the cache holds the viewer, but without follows: then their count is not known either. */
const readViewer = (cache: ApolloCache, id: string): Follows | null =>
  readUser(cache, id) ?? (holdsUser(cache, id) ? null : { followers: nobody, following: nobody });

function writeUser(cache: ApolloCache, { id, mySubscriptionID }: Person, follows: Follows | null): void {
  const address = `User:${id}`;
  const user: UserSubscription = { __typename: 'User', id, mySubscriptionID };
  if (follows) {
    const { followers, following } = follows;
    writeRecord(cache, address, UserSubscriptionInfo, { ...user, followers, following });
  } else {
    writeRecord(cache, address, userFollow, user);
  }
}

/** Edits both sides of a follow: the one who is followed, when their follows are held, and the viewer. */
function editBoth(
  cache: ApolloCache,
  user: Person,
  viewer: Person,
  editFollowers: (followers: UserList) => UserList,
  editViewer: (follows: Follows) => Follows,
): void {
  const followed = readUser(cache, user.id);
  const own = readViewer(cache, viewer.id);
  if (!own) return;
  writeUser(cache, user, followed && { ...followed, followers: editFollowers(followed.followers) });
  writeUser(cache, { id: viewer.id, mySubscriptionID: null }, editViewer(own));
}

export function editFollow(cache: ApolloCache, { id }: Person, viewer: Person, subscriptionID: string): void {
  const followed = { id, mySubscriptionID: subscriptionID };
  editBoth(
    cache,
    followed,
    viewer,
    (followers) => withPerson(followers, viewer),
    (own) => ({ ...own, following: withPerson(own.following, followed) }),
  );
}

export function editUnfollow(cache: ApolloCache, { id }: Person, viewer: Person): void {
  editBoth(
    cache,
    { id, mySubscriptionID: null },
    viewer,
    (followers) => withoutPerson(followers, viewer.id),
    (own) => ({ followers: unfollowedIn(own.followers, id), following: withoutPerson(own.following, id) }),
  );
}

const spaceFollow = gql<{ __typename: 'Space'; mySubscriptionID: string | null }>(
  'fragment mySpace on Space { __typename mySubscriptionID }',
);

export function editSpaceFollow(cache: ApolloCache, spaceID: string, mySubscriptionID: string | null): void {
  writeRecord(cache, `Space:${spaceID}`, spaceFollow, { __typename: 'Space', mySubscriptionID });
}
