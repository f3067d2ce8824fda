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

/** Nothing when the cache holds the viewer, but without follows: then their count is not known either. */
function readViewer(
  cache: ApolloCache,
  id: string,
): Pick<UserWithFollows, 'followers' | 'following'> | undefined {
  return readUser(cache, id) ?? (holdsUser(cache, id) ? undefined : { followers: nobody, following: nobody });
}

function writeUser(
  cache: ApolloCache,
  { id, mySubscriptionID }: Person,
  lists?: Omit<UserWithFollows, keyof UserSubscription>,
) {
  const user: UserSubscription = { __typename: 'User', id, mySubscriptionID };
  if (lists)
    writeRecord(cache, `User:${id}`, UserSubscriptionInfo, {
      ...user,
      followers: lists.followers,
      following: lists.following,
    });
  else writeRecord(cache, `User:${id}`, userFollow, user);
}

/** Enters a follow on both sides: the followers of the one, and whom the viewer follows. */
export function editFollow(cache: ApolloCache, user: Person, viewer: Person, subscriptionID: string): void {
  const followed = readUser(cache, user.id);
  const own = readViewer(cache, viewer.id);
  if (!own) return;
  const now = { id: user.id, mySubscriptionID: subscriptionID };
  writeUser(
    cache,
    now,
    followed ? { ...followed, followers: withPerson(followed.followers, viewer) } : undefined,
  );
  writeUser(
    cache,
    { id: viewer.id, mySubscriptionID: null },
    { ...own, following: withPerson(own.following, now) },
  );
}

export function editUnfollow(cache: ApolloCache, user: Person, viewer: Person): void {
  const followed = readUser(cache, user.id);
  const own = readViewer(cache, viewer.id);
  if (!own) return;
  const now = { id: user.id, mySubscriptionID: null };
  writeUser(
    cache,
    now,
    followed ? { ...followed, followers: withoutPerson(followed.followers, viewer.id) } : undefined,
  );
  writeUser(
    cache,
    { id: viewer.id, mySubscriptionID: null },
    { followers: unfollowedIn(own.followers, user.id), following: withoutPerson(own.following, user.id) },
  );
}

const spaceFollow = gql<{ __typename: 'Space'; mySubscriptionID: string | null }>(
  'fragment mySpace on Space { __typename mySubscriptionID }',
);

export function editSpaceFollow(cache: ApolloCache, spaceID: string, mySubscriptionID: string | null): void {
  writeRecord(cache, `Space:${spaceID}`, spaceFollow, { __typename: 'Space', mySubscriptionID });
}
