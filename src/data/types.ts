// Types of the service's records. Unselected fields are absent at run time; the short forms below list the selected
// ones.

import type { NotificationStatus, NotificationTopic, Privacy, ShareStatus, SpaceState } from './schema';

export interface PageInfo {
  __typename?: 'PageInfo';
  hasPreviousPage?: boolean;
  hasNextPage: boolean;
}

export interface Edge<T> {
  __typename?: string;
  cursor: string;
  node: T;
}

/** One page of a list, or several merged pages. */
export interface Connection<T> {
  __typename?: string;
  edges: Edge<T>[];
  pageInfo?: PageInfo;
  totalCount?: number;
}

export interface Count {
  __typename?: string;
  totalCount: number;
}

export interface UserError {
  __typename?: 'UserError';
  message: string;
  field: string | null;
}

/** A mutation payload. When `userErrors` is set there is no `node`. */
export interface Payload<T> {
  __typename?: string;
  id?: string | null;
  node: T | null;
  userErrors: UserError[] | null;
}

export interface Location {
  __typename?: 'Location';
  latitude: number;
  longitude: number;
}

export interface User {
  __typename: 'User';
  id: string;
  username: string | null;
  firstName: string | null;
  lastName: string | null;
  profileUrl: string | null;
  /** The id of the viewer's follow of this user. */
  mySubscriptionID: string | null;
}

/** The user fields that follow updates need. */
export interface UserSubscription {
  __typename: 'User';
  id: string;
  mySubscriptionID: string | null;
}

export type UserList<T = UserSubscription> = Count & { edges: Edge<T>[]; pageInfo?: PageInfo };

export interface UserSubscriptionInfo extends UserSubscription {
  followers: UserList;
  following: UserList;
}

export interface UserProfileInfo extends User {
  createdAt: string;
  bio: string | null;
  city: string | null;
  announcementAcknowledgedDate: string | null;
  followers: UserList<User>;
  following: UserList<User>;
}

/** The viewer's own record. */
export interface MyUserProfileInfo extends UserProfileInfo {
  phoneNumber: string | null;
  email: string | null;
  marketingOptIn: boolean | null;
  birthday: string | null;
}

export interface Mention {
  __typename: 'Mention';
  id: string;
  field: string | null;
  position: number | null;
  user: User;
}

export interface Like {
  __typename: 'Like';
  id: string;
  creator: User;
  createdAt: string;
}

export interface Comment {
  __typename: 'Comment';
  id: string;
  creator: User;
  text: string;
  createdAt: string;
  updatedAt: string;
  myLikeID: string | null;
  likes: Count;
  mentions: Mention[];
}

export interface PointOfInterest {
  __typename: 'PointOfInterest';
  id: string;
  name: string | null;
  location: Location | null;
  city: string | null;
  state: string | null;
}

/** Fields common to all space fragments. */
export interface SpaceBase {
  __typename: 'Space';
  id: string;
  name: string | null;
  caption: string | null;
  mentions: Mention[];
  pointOfInterest: PointOfInterest | null;
  roomName: string | null;
  creator: User;
  mapID: string | null;
  anchorID: string | null;
  sessionID: string | null;
  privacy: Privacy;
  state: SpaceState;
  published: boolean | null;
  hideGPS: boolean | null;
  location: Location | null;
  trailerAssetID: string | null;
  trailerPlaybackID: string | null;
  watermarkTrailerAssetID: string | null;
  watermarkTrailerPlaybackID: string | null;
  trailerReady: boolean | null;
  watermarkTrailerReady: boolean | null;
  createdAt: string;
  updatedAt: string;
  /** Set on a deleted space, which remains in cached lists. */
  deletedAt: string | null;
  myLikeID: string | null;
  mySubscriptionID: string | null;
  exploreCount: number;
  /** The crop box as JSON. */
  crop: string | null;
  comments: Count;
  likes: Count;
  /** The crop of the space that this one remixes. */
  remixCrop: string | null;
  remixParentID: string | null;
}

/** A space in a list: counts, but no comments and likes. */
export interface SpaceMin extends SpaceBase {
  spatialNotes: Count;
  remixes: Count;
}

/** A space with the first page of its comments and likes. */
export interface Space extends SpaceBase {
  comments: Count & { edges: Edge<Comment>[] };
  likes: Count & { edges: Edge<Like>[] };
}

export interface AnchorPreview {
  __typename: 'AnchorPreview';
  id: string;
  anchorID: string | null;
  preview: string | null;
}

export interface SpaceMap {
  __typename: 'Map';
  id: string;
  anchorPreviews: Count & { edges: Edge<AnchorPreview>[] };
}

export interface SpaceMinWithMap extends SpaceMin {
  map: SpaceMap | null;
}

export interface Tag {
  __typename: 'Tag';
  id: string;
  /** Without "#". */
  name: string;
}

export interface Place {
  __typename: 'Place';
  id: string;
  name: string;
}

/** The first space of a place or tag, used as its thumbnail, and the total count. */
export type SpacesPreview = Count & { edges: Edge<Pick<SpaceMin, 'trailerPlaybackID'>>[] };

export type TagWithPreview = Tag & { tagSpaces: SpacesPreview };
export type PlaceWithPreview = Place & { spaces: SpacesPreview };

export interface NodeInfo {
  __typename: 'NodeInfo';
  id: string;
  name: string | null;
}

export interface Subscription {
  __typename: 'Subscription';
  id: string;
  target: 'USER' | 'SPACE';
  object: NodeInfo;
  createdAt: string;
}

/** An invitation code; the code itself is the `id`. */
export interface RegistrationCode {
  __typename: 'RegistrationCode';
  id: string;
  cohortName: string | null;
  usedBy: Pick<User, 'id' | 'username'> | null;
  shareStatus: ShareStatus;
}

export type UserNotificationItem = Pick<User, '__typename' | 'id' | 'username' | 'profileUrl'>;

export type SpaceNotificationItem = Pick<
  SpaceMin,
  '__typename' | 'id' | 'name' | 'caption' | 'trailerPlaybackID' | 'deletedAt' | 'privacy' | 'sessionID'
>;

export interface CommentNotificationItem {
  __typename: 'Comment';
  id: string;
  text: string;
  object: SpaceNotificationItem | null;
}

export interface LikeNotificationItem {
  __typename: 'Like';
  id: string;
  object: SpaceNotificationItem | CommentNotificationItem | null;
}

export interface SpatialNoteNotificationItem {
  __typename: 'SpatialNote';
  id: string;
  body: string | null;
  space: SpaceNotificationItem | null;
}

export interface MentionNotificationItem {
  __typename: 'Mention';
  id: string;
  field: string | null;
  object: SpaceNotificationItem | CommentNotificationItem | SpatialNoteNotificationItem | null;
}

/** The subject of a notification. Codes and notes only carry their type. */
export type NotificationItem =
  | UserNotificationItem
  | SpaceNotificationItem
  | CommentNotificationItem
  | LikeNotificationItem
  | MentionNotificationItem
  | { __typename: 'RegistrationCode' | 'SpatialNote' };

export interface Notification {
  __typename: 'Notification';
  id: string;
  from: UserNotificationItem | null;
  to: UserNotificationItem | null;
  topic: NotificationTopic;
  item: NotificationItem | null;
  status: NotificationStatus;
  createdAt: string;
}

/** A record that can be liked. */
export type LikeSite = Pick<Comment, 'id' | 'myLikeID'> & {
  __typename: 'Space' | 'Comment';
  likes: Count & { edges?: Edge<Pick<Like, '__typename' | 'id' | 'createdAt'>>[] };
};
