import type { PrivacyType, SpaceState } from './types';

export interface CommentInput {
  /** A new random UUID. */
  id: string;
  target: 'SPACE';
  objectID: string;
  text: string;
}

export interface LikeInput {
  id: string;
  target: 'SPACE' | 'COMMENT';
  objectID: string;
}

export interface SubscriptionInput {
  id: string;
  target: 'SPACE' | 'USER';
  objectID: string;
}

interface PointOfInterestInput {
  id?: string | null;
  name?: string | null;
  city?: string | null;
  state?: string | null;
  latitude?: number | null;
  longitude?: number | null;
}

export interface PlaceInput {
  id?: string | null;
  name?: string | null;
  latitude?: number | null;
  longitude?: number | null;
  address?: string | null;
}

export interface SpaceInput {
  id: string;
  name: string;
  roomName?: string;
  sessionID: string;
  latitude?: number | null;
  longitude?: number | null;
  pointOfInterest?: PointOfInterestInput | null;
  place?: PlaceInput | null;
  published?: boolean;
  privacy?: PrivacyType;
}

export interface SpaceUpdateInput {
  id: string;
  name?: string | null;
  caption?: string | null;
  hideGPS?: boolean | null;
  privacy?: PrivacyType;
  published?: boolean;
  pointOfInterest?: PointOfInterestInput | null;
  place?: PlaceInput | null;
  crop?: string | null;
  trailerPath?: string | null;
}

export interface RemixInput {
  id: string;
  name?: string | null;
  roomName?: string | null;
  remixParentID: string;
  published?: boolean;
}

export interface SpaceExploreInput {
  spaceID: string;
  /** Returned by the first response; sending it back counts the visit. */
  token?: string;
}

export interface UserInput {
  username?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  profileUrl?: string | null;
  bio?: string | null;
  city?: string | null;
  birthday?: string | null;
  referralCode?: string | null;
  marketingOptIn?: boolean;
  status?: 'COMPLETE';
  announcementAcknowledgedDate?: string | null;
}

export interface UserDeleteInput {
  feedback?: string;
  reasons?: string[];
  device?: string;
  version?: string;
}

export interface PageFilters {
  first?: number;
  after?: string;
}

export interface SpaceFilters extends PageFilters {
  creatorID?: string;
  state?: SpaceState;
  privacy?: PrivacyType;
  published?: boolean;
  remixParentID?: string;
  tag?: string;
  sort?: 'CREATED' | 'EXPLORED';
}

export interface SpaceFeedFilters extends PageFilters {
  type?: 'BEST' | 'LATEST' | 'FOLLOWING';
  version?: string | null;
}

export interface TextFilters extends PageFilters {
  text?: string;
}

export interface UserFilters extends PageFilters {
  ids?: string[];
}

export interface NotificationFilters {
  ids?: string[];
  read?: boolean;
  after?: string;
}
