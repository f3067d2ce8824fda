import type {
  FollowSuggestionsFilters,
  UserDeleteInput,
  UserFilters,
  UserInput,
  UserSearchFilters,
} from '../schema';
import type {
  Connection,
  Edge,
  MyUserProfileInfo as MyUserProfileInfoRecord,
  Payload,
  UserProfileInfo as UserProfileInfoRecord,
  User as UserRecord,
} from '../types';
import { MyUserProfileInfo, User, UserDetails, UserError, UserInfo, UserProfileInfo } from './fragments';
import { gql } from './gql';

export const Users = gql<
  { getUsers: { edges: Pick<Edge<UserProfileInfoRecord>, 'node'>[] } | null },
  { filters?: UserFilters }
>(
  `query Users($filters: UserFilters) { getUsers(filters: $filters) { edges { node { ...UserProfileInfo } } } }`,
  UserProfileInfo,
);

/** Updates the records that `Users` has loaded. */
export const FreshUsers = gql<
  { getUsers: { edges: { node: { id: string } }[] } | null },
  { filters?: UserFilters }
>(
  `query Users($filters: UserFilters) { getUsers(filters: $filters) { edges { node { ...UserDetails } } } }`,
  UserDetails,
);

export const UserUpdate = gql<{ userUpdate: Payload<UserProfileInfoRecord> | null }, { input?: UserInput }>(
  `
  mutation UserUpdate($input: UserInput) {
    userUpdate(input: $input) { id node { ...UserProfileInfo } userErrors { ...UserError } }
  }`,
  UserProfileInfo,
  UserError,
);

export const Me = gql<{ me: MyUserProfileInfoRecord | null }>(
  'query Me { me { ...MyUserProfileInfo } }',
  MyUserProfileInfo,
);

const PAGE = 'edges { node { ...User } cursor } pageInfo { hasPreviousPage hasNextPage }';

export const UserSearch = gql<{ userSearch: Connection<UserRecord> | null }, { filters: UserSearchFilters }>(
  `query UserSearch($filters: UserSearchFilters!) { userSearch(filters: $filters) { ${PAGE} } }`,
  User,
);

export const FollowSuggestions = gql<
  { getFollowSuggestions: Connection<UserRecord> | null },
  { filters: FollowSuggestionsFilters }
>(
  `query FollowSuggestions($filters: FollowSuggestionsFilters!) {
    getFollowSuggestions(filters: $filters) { ${PAGE} }
  }`,
  User,
);

export const GenerateReferralCode = gql<{ generateReferralCode: string | null }>(
  'query GenerateReferralCode { generateReferralCode }',
);

export const DeleteUser = gql<{ harakiri: unknown }, { input?: UserDeleteInput }>(
  'mutation Harakiri($input: UserDeleteInput) { harakiri(input: $input) }',
);

/** The users matching `userFilters`, each with one page of followers or followed users. */
export interface FollowsResponse {
  getUsers: {
    edges: {
      node: { id: string; followers?: Connection<UserRecord>; following?: Connection<UserRecord> };
    }[];
  } | null;
}

export type FollowsVariables = {
  userFilters?: UserFilters;
  followersFilters?: UserFilters;
  followingFilters?: UserFilters;
};

const follows = (list: 'followers' | 'following') =>
  gql<FollowsResponse, FollowsVariables>(
    `
    query Users($userFilters: UserFilters, $${list}Filters: UserFilters) {
      getUsers(filters: $userFilters) {
        edges {
          node {
            __typename id mySubscriptionID
            ${list}(filters: $${list}Filters) {
              __typename pageInfo { __typename hasNextPage } edges { __typename cursor node { ...UserInfo } }
            }
          }
        }
      }
    }`,
    UserInfo,
  );

export const UserFollowers = follows('followers');
export const UserFollowing = follows('following');
