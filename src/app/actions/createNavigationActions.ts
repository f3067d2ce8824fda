import { URL_DISCORD, URL_LEGAL } from '#/core/constants/links';
import { goToDeviceSettings } from '#/core/device/goToDeviceSettings';
import type { Navigator } from '#/core/types/Navigator';
import type { ScreenDescriptor, ScreenName, ScreenParams } from '#/core/types/ScreenDescriptor';
import type { TransitionConfiguration } from '#/core/types/TransitionConfiguration';
import type { Privacy } from '#/data/schema';
import type { SpaceMin, UserProfileInfo } from '#/data/types';
import { alerts } from '#/platform/alerts';
import { permissions } from '#/platform/permissions';
import type { PermissionName } from '#/platform/permissions/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { Animations } from '#/ui/appKit/Animations';
import { isARScreen } from './isARScreen';

const log = new ChannelLogger('Navigation');
const { Configs } = Animations;

type Config = TransitionConfiguration;

const CLOSED = { commentsOpen: false, shareOpen: false, mapExpanded: false };

export interface NavigationState {
  userID: string;
  enableAnimatedScreens: boolean;
  /** Whether a capture holds the AR camera right now. */
  isCapturing(): boolean;
}

async function request(name: PermissionName): Promise<boolean> {
  try {
    return (await permissions.request(name)) === 'authorized';
  } catch (error) {
    log.error(`Failed to acquire ${name} permissions\n${error}`);
    return false;
  }
}

function showCameraAlert(): void {
  alerts.show(
    'Camera Authorization',
    'To create a capture you must grant camera permissions to plenoro in your system settings.',
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Settings', onPress: goToDeviceSettings },
    ],
  );
}

/** The named navigation actions. An action is ignored while a transition runs. */
export function createNavigationActions(navigator: Navigator, state: NavigationState) {
  const { userID: ownID, enableAnimatedScreens } = state;
  const fromBelow = enableAnimatedScreens ? Configs.SpaceLogTransitionIn : Configs.OldScreenSlideBottom;

  const open = <N extends ScreenName>(replace: boolean, name: N, props: ScreenParams[N], config?: Config) =>
    void navigator[replace ? 'replaceScreen' : 'pushScreen']({ ...props, name } as ScreenDescriptor, config);
  const push = <N extends ScreenName>(name: N, props: ScreenParams[N], config?: Config) =>
    open(false, name, props, config);
  const pushPage = (testID: string, analyticsID: string, url: string, config?: Config) =>
    push('GENERIC_WEB_VIEW', { testID, analyticsID, url }, config);
  const pop = (config?: Config) => void navigator.popScreen(config);
  const pushProfile = (userID: string, config?: Config) =>
    push('PROFILE', { userID, skipUpdate: false }, config);

  const canEnterAREnabledScreen = () => !isARScreen(navigator.getHistory().at(-1)) && !state.isCapturing();

  async function enterAR(permissionNames: readonly PermissionName[], enter: () => void): Promise<void> {
    if (!canEnterAREnabledScreen()) return;
    const granted: boolean[] = [];
    for (const name of permissionNames) granted.push(await request(name));
    if (!granted[0]) showCameraAlert();
    // Check again: the state may have changed during the permission prompt.
    else if (canEnterAREnabledScreen()) enter();
  }

  return {
    goToTermsAndConditions: () => pushPage('terms_webview', 'terms_and_conditions_screen', URL_LEGAL.TERMS),
    goToCommunityGuidelines: () =>
      pushPage('communityGuidelines_webview', 'community_guidelines_screen', URL_LEGAL.COMMUNITY),
    goToPrivacyPrinciples: () =>
      pushPage('privacy_principles_webview', 'privacy_principles_screen', URL_LEGAL.PRIVACY),
    goToLicenses: () => pushPage('licenses_webview', 'licenses_screen', URL_LEGAL.NOTICE),
    goToDiscord: () => pushPage('discord_webview', 'discord_screen', URL_DISCORD),
    goToURLScreen: (url: string) => pushPage('url_screen', 'url_screen', url, fromBelow),

    goToSettings: (config?: Config) => push('SETTINGS', {}, config),
    goToInvitations: () => push('REFERRAL_INVITATIONS', {}),
    goToFlags: () => push('FLAGS', {}),
    goToNotifications: (config?: Config) => push('NOTIFICATIONS', {}, config),
    goToDeleteAccount: (config?: Config) => push('DELETE_ACCOUNT', {}, config),

    goBack: pop,
    transitionBack: pop,
    popScreensUntil: (name: ScreenName) => void navigator.popScreensUntil(name),

    goToProfile: (replace = false, config?: Config) =>
      open(replace, 'PROFILE', { userID: ownID, skipUpdate: false }, config),
    transitionToProfile: (config?: Config) => pushProfile(ownID, config),
    goToUserProfile: pushProfile,
    goToEditProfile: () => push('EDIT_PROFILE', {}),
    goToFollowerScreen: (onFollowers: boolean, user?: UserProfileInfo, config?: Config) =>
      push('FOLLOWER_SCREEN', { onFollowers, user }, config),

    goToEditSpace: (spaceID: string, publishFlow = false, replace = false, config?: Config) =>
      open(replace, 'SPACE_EDIT', { spaceID, passedInSpace: undefined, publishFlow }, config),
    goToPublish: (spaceID: string, replace = false, config?: Config) =>
      open(replace, 'SPACE_PUBLISH', { spaceID, passedInSpace: undefined, publishFlow: true }, config),
    goToUpload: (sessionIdentifier: string, replace = false, config?: Config) =>
      open(replace, 'SPACE_UPLOAD', { sessionIdentifier }, config),
    goToUploadProgress: (sessionIdentifier: string, replace = false, config?: Config) =>
      open(replace, 'SPACE_UPLOAD_PROGRESS', { sessionIdentifier }, config),
    goToSpaceProcessing: (
      spaceName: string,
      coordinates: { latitude?: number; longitude?: number },
      replace = false,
      config?: Config,
    ) => open(replace, 'SPACE_PROCESSING', { spaceName, coordinates }, config),
    goToNameSpace: (sessionID: string, stopScanningReason?: string, replace = false, config?: Config) =>
      open(replace, 'NAME_SPACE', { sessionID, stopScanningReason }, config),
    goToSelectPOI: (sessionID: string, stopScanningReason?: string, replace = false, config?: Config) =>
      open(replace, 'SELECT_POI', { sessionID, stopScanningReason }, config),
    goToUpdateSpaceName: (spaceID = '', replace = false, config?: Config) =>
      open(replace, 'UPDATE_SPACE_NAME', { spaceID }, config),
    goToUpdateSpacePOI: (spaceID = '', replace = false, config?: Config) =>
      open(replace, 'UPDATE_SPACE_POI', { spaceID, passedInSpace: undefined, publishFlow: false }, config),

    goToSpaceFeed: (spaceID?: string) =>
      push('SPACE_FEED', {
        selectedFeed: 'POPULAR',
        selectedSpaceID: spaceID,
        selectedSpaceIDPopular: spaceID,
        selectedSpaceIDFollowing: spaceID,
        ...CLOSED,
      }),
    goToUserSpaceFeed: (
      userID: string,
      selectedSpaceID?: string,
      config?: Config,
      privacy?: Privacy,
      query?: unknown,
    ) => push('USER_SPACE_FEED', { userID, selectedSpaceID, ...CLOSED, privacy, query }, config),
    goToLocationSpaceFeed: (placeID: string, config?: Config) =>
      push('LOCATION_SPACE_FEED', { placeID, selectedSpaceID: undefined, ...CLOSED }, config),
    goToHashTagSpaceFeed(hashTag: string, config?: Config) {
      const name = 'HASHTAG_SPACE_FEED';
      const top = navigator.getCurrentScreenProps();
      if (top.name === name && top.hashTag === hashTag) return;
      push(name, { hashTag, selectedSpaceID: undefined, ...CLOSED }, config);
    },

    goToRemotePlay: (space: SpaceMin | undefined, layerName?: string, config?: Config) =>
      push(
        'REMOTE_PLAY',
        {
          space,
          layerName,
          commentsOpen: false,
          shareOpen: false,
          externalUrl: '',
          editMode: false,
          passedInSpace: undefined,
          publishFlow: false,
        },
        config,
      ),
    goToRemixCollection: (remixParentID: string, config?: Config) =>
      push('REMIX_COLLECTION', { remixParentID }, config),
    goToTrailerProcessing: (spaceID: string, config?: Config) =>
      push('TRAILER_PROCESSING', { spaceID }, config),
    goToRemixTrailerProcessing: (spaceID: string, config?: Config) =>
      push('REMIX_TRAILER_PROCESSING', { spaceID }, config),

    /** The location helps to name the place later; a capture works without it. */
    goToSpaceLog: () => enterAR(['camera', 'location'], () => push('SPACE_LOG', {}, fromBelow)),
    goToARPlay: (layerName: string, anchor: string, spaceID: string) =>
      enterAR(['camera'], () => push('AR_PLAY', { layerName, anchor, spaceID })),
  };
}

export type NavigationActions = ReturnType<typeof createNavigationActions>;
