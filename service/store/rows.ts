/** Row types by table. Booleans are 0 or 1, timestamps ISO 8601 strings, objects JSON strings. */
export interface Rows {
  accounts: AccountRow;
  users: UserRow;
  places: PlaceRow;
  spaces: SpaceRow;
  comments: CommentRow;
  likes: LikeRow;
  subscriptions: SubscriptionRow;
  mentions: MentionRow;
  notifications: NotificationRow;
  registrationCodes: RegistrationCodeRow;
  notes: NoteRow;
  noteMedia: NoteMediaRow;
}

type NullableString = string | null;

export interface AccountRow {
  /** Also the ID of the user row. */
  id: string;
  username: string;
  email: NullableString;
  phoneNumber: NullableString;
  passwordHash: NullableString;
  provider: 'COGNITO' | 'GOOGLE';
  attributes: string;
  groups: string;
  confirmed: number;
  createdAt: string;
}

export interface UserRow {
  id: string;
  username: NullableString;
  firstName: NullableString;
  lastName: NullableString;
  profileUrl: NullableString;
  bio: NullableString;
  city: NullableString;
  birthday: NullableString;
  marketingOptIn: number | null;
  status: NullableString;
  referralCode: NullableString;
  referredBy: NullableString;
  announcementAcknowledgedDate: NullableString;
  codesRequested: number;
  createdAt: string;
}

export interface PlaceRow {
  id: string;
  name: string;
  latitude: number | null;
  longitude: number | null;
  address: NullableString;
  city: NullableString;
  state: NullableString;
}

export interface SpaceRow {
  id: string;
  name: string;
  caption: NullableString;
  pointOfInterest: NullableString;
  placeID: NullableString;
  /** What the creator knows about the place. It is public only if this space was the first to publish the place. */
  place: NullableString;
  roomName: NullableString;
  creatorID: string;
  mapID: NullableString;
  anchorID: NullableString;
  sessionID: NullableString;
  privacy: 'PUBLIC' | 'PERSONAL' | 'PRIVATE';
  state: 'PENDING_UPLOAD' | 'PROCESSING' | 'SPACE_COMPLETE' | 'REMIX_PENDING';
  hideGPS: number;
  latitude: number | null;
  longitude: number | null;
  trailerAssetID: NullableString;
  trailerPlaybackID: NullableString;
  watermarkTrailerAssetID: NullableString;
  watermarkTrailerPlaybackID: NullableString;
  trailerReady: number;
  watermarkTrailerReady: number;
  exploreCount: number;
  crop: NullableString;
  remixCrop: NullableString;
  trailerPath: NullableString;
  remixParentID: NullableString;
  createdAt: string;
  updatedAt: string;
  deletedAt: NullableString;
}

export interface CommentRow {
  id: string;
  spaceID: string;
  creatorID: string;
  text: string;
  createdAt: string;
  updatedAt: NullableString;
}

export interface LikeRow {
  id: string;
  creatorID: string;
  target: 'SPACE' | 'COMMENT';
  objectID: string;
  createdAt: string;
}

export interface SubscriptionRow {
  id: string;
  creatorID: string;
  target: 'SPACE' | 'USER';
  objectID: string;
  createdAt: string;
}

export interface MentionRow {
  id: string;
  objectType: 'Space' | 'Comment';
  objectID: string;
  userID: string;
  field: string;
  position: number;
}

export interface NotificationRow {
  id: string;
  toID: string;
  fromID: NullableString;
  topic: string;
  itemType: 'Space' | 'Comment' | 'Like' | 'Mention' | 'User' | 'RegistrationCode' | null;
  itemID: NullableString;
  status: 'UNREAD' | 'READ';
  createdAt: string;
}

export interface RegistrationCodeRow {
  id: string;
  ownerID: NullableString;
  cohortName: string;
  shareStatus: 'SHARED' | 'NOT_SHARED';
  usedByID: NullableString;
  usedAt: NullableString;
  createdAt: string;
}

export interface NoteRow {
  id: string;
  spaceID: string;
  creatorID: string;
  name: NullableString;
  body: NullableString;
  location: NullableString;
  createdAt: string;
}

export interface NoteMediaRow {
  id: string;
  noteID: string;
  position: number;
  name: NullableString;
  type: 'IMAGE' | 'VIDEO';
}
