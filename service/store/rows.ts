/** The rows of the database. Truth values are 0 and 1, times are ISO 8601 texts, records are JSON texts. */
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

type Text = string | null;

export interface AccountRow {
  /** Also the id of the person's user record. */
  id: string;
  username: string;
  email: Text;
  phoneNumber: Text;
  passwordHash: Text;
  provider: 'COGNITO' | 'GOOGLE';
  attributes: string;
  groups: string;
  confirmed: number;
  createdAt: string;
}

export interface UserRow {
  id: string;
  username: Text;
  firstName: Text;
  lastName: Text;
  profileUrl: Text;
  bio: Text;
  city: Text;
  birthday: Text;
  marketingOptIn: number | null;
  status: Text;
  referralCode: Text;
  referredBy: Text;
  announcementAcknowledgedDate: Text;
  codesRequested: number;
  createdAt: string;
}

export interface PlaceRow {
  id: string;
  name: string;
  latitude: number | null;
  longitude: number | null;
  address: Text;
  city: Text;
  state: Text;
}

export interface SpaceRow {
  id: string;
  name: string;
  caption: Text;
  pointOfInterest: Text;
  placeID: Text;
  roomName: Text;
  creatorID: string;
  mapID: Text;
  anchorID: Text;
  sessionID: Text;
  privacy: 'PUBLIC' | 'PERSONAL' | 'PRIVATE';
  state: 'PENDING_UPLOAD' | 'PROCESSING' | 'SPACE_COMPLETE' | 'REMIX_PENDING';
  hideGPS: number;
  latitude: number | null;
  longitude: number | null;
  trailerAssetID: Text;
  trailerPlaybackID: Text;
  watermarkTrailerAssetID: Text;
  watermarkTrailerPlaybackID: Text;
  trailerReady: number;
  watermarkTrailerReady: number;
  exploreCount: number;
  crop: Text;
  remixCrop: Text;
  trailerPath: Text;
  remixParentID: Text;
  createdAt: string;
  updatedAt: string;
  deletedAt: Text;
}

export interface CommentRow {
  id: string;
  spaceID: string;
  creatorID: string;
  text: string;
  createdAt: string;
  updatedAt: Text;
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
  fromID: Text;
  topic: string;
  itemType: 'Space' | 'Comment' | 'Like' | 'Mention' | 'User' | 'RegistrationCode' | null;
  itemID: Text;
  status: 'UNREAD' | 'READ';
  createdAt: string;
}

export interface RegistrationCodeRow {
  id: string;
  ownerID: Text;
  cohortName: string;
  shareStatus: 'SHARED' | 'NOT_SHARED';
  usedByID: Text;
  usedAt: Text;
  createdAt: string;
}

export interface NoteRow {
  id: string;
  spaceID: string;
  creatorID: string;
  name: Text;
  body: Text;
  location: Text;
  createdAt: string;
}

export interface NoteMediaRow {
  id: string;
  noteID: string;
  position: number;
  name: Text;
  type: 'IMAGE' | 'VIDEO';
}
