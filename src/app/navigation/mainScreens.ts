import type { NoParams } from '#/core/types/ScreenDescriptor';
import type { PlaceInput, Privacy } from '#/data/schema';
import type { SpaceMin, UserProfileInfo } from '#/data/types';

/** The state that every feed screen keeps in its screen props. */
export type FeedParams = {
  selectedSpaceID?: string;
  commentsOpen?: boolean;
  shareOpen?: boolean;
  mapExpanded?: boolean;
};

export type EditableField = 'name' | 'caption' | 'hideGPS' | 'newPrivacy' | 'pointOfInterest';

/** A space with the edits that have not been saved yet. */
export type PassedInSpace = SpaceMin & {
  newPrivacy?: Privacy;
  /** Belongs to an edited point of interest. */
  place?: PlaceInput;
  /** The text in the caption editor, unless it is unchanged. */
  tempCaption?: string;
  /** Only these are saved; the others follow the stored space. */
  editedFields?: EditableField[];
};

export type SpaceEditParams = {
  spaceID: string;
  passedInSpace?: PassedInSpace;
  publishFlow?: boolean;
};

export type ProfileField = 'username' | 'firstName' | 'lastName' | 'profileUrl' | 'bio' | 'city';
/** The changes that have not been saved yet. */
export type ProfileEdits = Partial<Record<ProfileField, string>>;

/** `sessionID` is the capture's local identifier, not the id of its upload. */
type CaptureParams = {
  sessionID: string;
  stopScanningReason?: string;
};

/** The text in the name field, once the user has typed any. */
type NameParams = { typedName?: string };

declare module '#/core/types/ScreenDescriptor' {
  interface ScreenParams {
    LANDING: { text?: string };

    SPACE_FEED: FeedParams & {
      selectedFeed: 'FOLLOWING' | 'POPULAR' | 'NEWEST';
      selectedSpaceIDPopular?: string;
      selectedSpaceIDFollowing?: string;
    };
    USER_SPACE_FEED: FeedParams & { userID: string; privacy?: Privacy; query?: unknown };
    SINGLETON_SPACE_FEED: FeedParams & { selectedSpaceID: string };
    LOCATION_SPACE_FEED: FeedParams & { placeID: string };
    HASHTAG_SPACE_FEED: FeedParams & { hashTag: string };
    REMIX_SPACE_FEED: FeedParams & { remixParentID: string };
    SEARCH: { searchType?: string; searchText?: string };

    SPACE_LOG: NoParams;
    NAME_SPACE: CaptureParams & NameParams;
    SELECT_POI: CaptureParams;
    SPACE_UPLOAD: { sessionIdentifier: string };
    SPACE_UPLOAD_PROGRESS: { sessionIdentifier: string };
    SPACE_PROCESSING: { spaceName: string; coordinates: { latitude?: number; longitude?: number } };
    UPDATE_SPACE_NAME: { spaceID: string } & NameParams;
    UPDATE_SPACE_POI: SpaceEditParams;
    SPACE_EDIT: SpaceEditParams;
    SPACE_PUBLISH: SpaceEditParams;
    REMIX_COLLECTION: { remixParentID: string };
    TRAILER_PROCESSING: { spaceID: string };
    REMIX_TRAILER_PROCESSING: { spaceID: string; passedInSpace?: PassedInSpace };

    PROFILE: {
      userID: string;
      skipUpdate?: boolean;
      offsetPublic?: number;
      offsetPersonal?: number;
      offsetDraft?: number;
      offsetPending?: number;
      tab?: 'PUBLIC' | 'PERSONAL' | 'DRAFT' | 'PENDING';
    };
    EDIT_PROFILE: ProfileEdits;
    FOLLOWER_SCREEN: { onFollowers: boolean; user?: UserProfileInfo };
    REFERRAL_INVITATIONS: NoParams;
    NOTIFICATIONS: NoParams;
    SETTINGS: NoParams;
    DELETE_ACCOUNT: NoParams;

    REMOTE_PLAY: {
      space: SpaceMin | undefined;
      layerName?: string;
      commentsOpen?: boolean;
      shareOpen?: boolean;
      externalUrl?: string;
      editMode?: boolean;
      passedInSpace?: PassedInSpace;
      publishFlow?: boolean;
    };
    AR_PLAY: { layerName: string; anchor: string; spaceID: string };

    GENERIC_WEB_VIEW: { testID: string; analyticsID: string; url: string };
    FLAGS: NoParams;
  }
}
