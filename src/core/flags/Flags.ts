import { makeFlag } from './makeFlag';

/** The app's own flags. */
export const Flags = {
  /** The minimum frames of a capture; 0 uses the capture layer's default. */
  captureMinFrames: makeFlag(80),
  /** Tints the surfaces that a capture has covered, by how well it has covered them. */
  useEnhancedPreview: makeFlag(false),
  /** Tints the surfaces that a capture has covered. */
  meshPreview: makeFlag(false),
  pointReluctance: makeFlag(0.1875),
  pointFilterType: makeFlag(2),
  pointVisualType: makeFlag(1),
  /** Remote play opens the internal space viewer, where the configuration has one. */
  useInternalWebView: makeFlag(false),
  /** "ENTER AR" on spaces. */
  enableAR: makeFlag(false),
  /** Shows the debug panel in AR play. */
  arDebugMode: makeFlag(false),
  /** Users see the raw text of an error. */
  verboseLogs: makeFlag(false),
  useHDVideo: makeFlag(false),
  /** A capture may extend an existing space. */
  enableSpaceExtensions: makeFlag(false),
  enableFaissLocalizer: makeFlag(true),
  enableMapSurvey: makeFlag(false),
  /** Trailers at half speed. */
  enableSlowTrailerPlayback: makeFlag(false),
  /** The newer transitions between screens. */
  enableAnimatedScreens: makeFlag(false),
  /** Invitations are links instead of text messages. */
  enableReferralInvitations: makeFlag(false),
  enableAnimatedMapbox: makeFlag(false),
  /** Required on Android for the capture's minimap and brightness switch. */
  useNewARViewOnAndroid: makeFlag(false),
  useRichTextInput: makeFlag(false),
  enableInviteFriendsV2: makeFlag(false),
  /** An older app shows only the update prompt. */
  minAcceptableVersion: makeFlag('0.0.0'),
  /** Lets creators hide a space's location from feeds and maps. */
  enableHideGPSPin: makeFlag(true),
  enableVisibilitySetting: makeFlag(true),
  enableExploreNext: makeFlag(false),
  enableRemix: makeFlag(false),
  /** Feeds without a map. */
  enableHideFeedMap: makeFlag(true),
  enableSegmentAnalytics: makeFlag(false),
  enableInAppRatingPrompt: makeFlag(false),
  /** All notifications are marked read in one call when they are opened. */
  clearAllNotifications: makeFlag(false),
  /** The main feed prefetches all places. */
  preloadAllSpaces: makeFlag(false),
  enableSpaceCreateWithoutPOI: makeFlag(false),
  retryZip: makeFlag(false),
  /** Names, username and photo in one step. */
  enableOneScreenSignUp: makeFlag(true),
  /** Unused; the flag service still defines it. */
  enableOboarding: makeFlag(false),
  /** Users who are signed out start at the carousel, and there is no welcome after the first sign-in. */
  enableOboardingLocalFlag: makeFlag(true),
  useAppWhileUploading: makeFlag(false),
  useMultiTabProfile: makeFlag(false),
  enableSSOLocalFlag: makeFlag(false),
  /** No invitation code is needed. */
  skipSignupCodeStep: makeFlag(true),
  enableFTUENotifPrompt: makeFlag(false),
  enableOfflineMode: makeFlag(false),
  enableHashTags: makeFlag(false),
  enableMobileMeshDownload: makeFlag(false),
  iOSMultiPartUpload: makeFlag(false),
  /** Search opens on users, and only queries places from three characters on. */
  disableSearchShortEntries: makeFlag(false),
  enableAnnouncementModals: makeFlag(false),
  /** JSON: an object whose `value` is the array. */
  announcementModalList: makeFlag(''),
  /** AR play localizes from anchor previews. */
  enableAnchorPreview: makeFlag(false),
  enableAnchorCapture: makeFlag(false),
  /** Tips while recording, which end when the user has followed them. */
  enableInteractiveCaptureTips: makeFlag(false),
  /** A new user's record is created as complete. */
  enableNewUserWelcome: makeFlag(false),
  /** A video tip before the first recording. */
  enableVideoCaptureTips: makeFlag(false),
  enableCancelAccountCreation: makeFlag(false),
  useCodePushStaging: makeFlag(false),
  /** The Advanced screen and the debug overlay. */
  advancedMode: makeFlag(false),
  /** Errors in a layer's frame are thrown instead of logged. */
  debug: makeFlag(false),
};
