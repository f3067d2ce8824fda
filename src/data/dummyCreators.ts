import type {
  Comment,
  CommentNotificationItem,
  Count,
  Edge,
  Like,
  LikeNotificationItem,
  Location,
  MyUserProfileInfo,
  Notification,
  PointOfInterest,
  RegistrationCode,
  Space,
  SpaceBase,
  SpaceMin,
  Subscription,
  User,
  UserProfileInfo,
} from './types';

// Complete records with neutral values, for tests and samples.

type ID = string | number;

const emptyConnection = (typeName: string): Count & { edges: never[] } => ({
  __typename: `${typeName}Connection`,
  totalCount: 0,
  edges: [],
});
const zeroCount = (typeName: string): Count => ({ __typename: `${typeName}Connection`, totalCount: 0 });
const now = () => new Date().toISOString();

export const createDummyNotification = (
  id: ID = '1',
  from: Notification['from'] = null,
  to: Notification['to'] = null,
  topic: Notification['topic'] = 'SPACE_READY',
  item: Notification['item'] = null,
  status: Notification['status'] = 'UNREAD',
  createdAt: ID = Date.now(),
): Notification => ({
  __typename: 'Notification',
  id: String(id),
  from,
  to,
  topic,
  item,
  status,
  createdAt: String(createdAt),
});

export const createDummyUserFragment = (id: ID = '1', username = 'foo', profileUrl = ''): User => ({
  __typename: 'User',
  id: String(id),
  username,
  firstName: '',
  lastName: '',
  profileUrl,
  mySubscriptionID: null,
});

export const createDummyUserInfoFragment = (id: ID = '1', username = 'foo'): User =>
  createDummyUserFragment(id, username);

export const createDummyUserProfileFragment = (id: ID = '1', username = 'foo'): UserProfileInfo => ({
  ...createDummyUserFragment(id, username),
  createdAt: '',
  bio: '',
  city: '',
  announcementAcknowledgedDate: null,
  followers: emptyConnection('User'),
  following: emptyConnection('User'),
});

export const createDummyMyUserProfileFragment = (id: ID = '1', username = 'foo'): MyUserProfileInfo => ({
  ...createDummyUserProfileFragment(id, username),
  email: '',
  phoneNumber: '',
  birthday: '',
  marketingOptIn: false,
});

export const createDummyUser = (id: ID = '1', username = 'foo', profileUrl = '') => ({
  ...createDummyUserProfileFragment(id, username),
  profileUrl,
  mySubscriptionID: '',
  phone_number: '+10000000000',
});

export const createDummyFollowersUser = (edges: Edge<User>[], id: ID = '1', hasNextPage = true) => ({
  __typename: 'User' as const,
  id: String(id),
  mySubscriptionID: '',
  followers: {
    __typename: 'UserConnection',
    edges,
    totalCount: edges.length,
    pageInfo: { __typename: 'PageInfo' as const, hasNextPage },
  },
});

export const createDummyComment = (id: ID = '1', text = ''): Comment => ({
  __typename: 'Comment',
  id: String(id),
  creator: createDummyUserFragment(id),
  text,
  createdAt: '',
  updatedAt: '',
  myLikeID: null,
  likes: zeroCount('Like'),
  mentions: [],
});

export const createDummyCommentNotificationItem = (
  id: ID = '1',
  text = '',
  object: CommentNotificationItem['object'] = createDummySpace(),
  creator: User = createDummyUserFragment(),
): Comment & CommentNotificationItem => ({ ...createDummyComment(id, text), creator, object });

export const createDummyLike = (id: ID = '1', creator: User = createDummyUserFragment()): Like => ({
  __typename: 'Like',
  id: String(id),
  creator,
  createdAt: now(),
});

export const createDummyLikeNotificationItem = (
  id: ID = '1',
  object: LikeNotificationItem['object'] = createDummySpace(),
  creator?: User,
): Like & LikeNotificationItem => ({ ...createDummyLike(id, creator), object });

export const createDummySubscription = (id: ID = 'uuid-2'): Subscription => ({
  __typename: 'Subscription',
  id: String(id),
  target: 'USER',
  object: { __typename: 'NodeInfo', id: '3', name: 'object' },
  createdAt: now(),
});

const ZERO_LOCATION = { latitude: 0, longitude: 0 };

const toLocation = ({ latitude, longitude }: Omit<Location, '__typename'>): Location => ({
  __typename: 'Location',
  latitude,
  longitude,
});

export const createDummyPOI = (id: ID = '1', location: Location = ZERO_LOCATION): PointOfInterest => ({
  __typename: 'PointOfInterest',
  id: String(id),
  name: '',
  location: toLocation(location),
  city: '',
  state: '',
});

const createDummySpaceBase = (
  id: ID = '1',
  location: Location = ZERO_LOCATION,
  creatorID: ID = id,
  name = '',
  trailerPlaybackID = '',
): Omit<SpaceBase, 'comments' | 'likes'> => ({
  __typename: 'Space',
  id: String(id),
  name,
  caption: '',
  mentions: [],
  pointOfInterest: createDummyPOI(),
  roomName: '',
  creator: createDummyUserFragment(creatorID),
  mapID: '',
  anchorID: '',
  sessionID: '',
  privacy: 'PUBLIC',
  state: 'SPACE_COMPLETE',
  published: false,
  hideGPS: false,
  location: toLocation(location),
  trailerAssetID: null,
  trailerPlaybackID,
  watermarkTrailerAssetID: null,
  watermarkTrailerPlaybackID: '',
  trailerReady: false,
  watermarkTrailerReady: false,
  createdAt: '',
  updatedAt: '',
  deletedAt: null,
  myLikeID: null,
  mySubscriptionID: null,
  exploreCount: 0,
  crop: '',
  remixCrop: null,
  remixParentID: null,
});

export const createDummySpace = (...fields: Parameters<typeof createDummySpaceBase>): Space => ({
  ...createDummySpaceBase(...fields),
  comments: emptyConnection('Comment'),
  likes: emptyConnection('Like'),
});

export const createDummySpaceMin = (...fields: Parameters<typeof createDummySpaceBase>): SpaceMin => ({
  ...createDummySpaceBase(...fields),
  comments: zeroCount('Comment'),
  likes: zeroCount('Like'),
  spatialNotes: zeroCount('SpatialNote'),
  remixes: zeroCount('Space'),
});

export const createDummyRegistrationCode = (id: ID = '1', cohortName = 'cohortName'): RegistrationCode => ({
  __typename: 'RegistrationCode',
  id: String(id),
  cohortName,
  usedBy: null,
  shareStatus: 'NOT_SHARED',
});
