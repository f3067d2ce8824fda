import type { UserProfileInfo } from '../types';

/** Placeholder profile for an offline or unknown user. */
export const createEmptyUserProfileInfo = (id: string): UserProfileInfo => ({
  __typename: 'User',
  id,
  createdAt: new Date().toISOString(),
  username: null,
  profileUrl: null,
  firstName: null,
  lastName: null,
  bio: null,
  mySubscriptionID: null,
  city: null,
  announcementAcknowledgedDate: null,
  followers: { __typename: 'UserConnection', totalCount: 0, edges: [] },
  following: { __typename: 'UserConnection', totalCount: 0, edges: [] },
});
