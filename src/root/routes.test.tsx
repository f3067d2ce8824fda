import { expect, test } from 'vitest';
import { createNavigationActions, type NavigationActions } from '#/app/actions/createNavigationActions';
import { parseUrl } from '#/app/links/parseUrl';
import { readSystemUrl } from '#/app/links/readSystemUrl';
import { resolveScreen } from '#/app/links/resolveScreen';
import { ScreenStack } from '#/app/navigation/ScreenStack';
import type { LinkedScreen } from '#/core/types/ScreenDescriptor';
import { createDummyNotification, createDummySpaceMin } from '#/data/dummyCreators';
import type { NotificationTopic } from '#/data/schema';
import { encodeUuidToShortId } from '#/data/spaces/shortIds';
import { permissions } from '#/platform/permissions';
import { replace } from '#/platform/testing/replace';
import { SCREENS } from './mainNavigator';
import { mapLink } from './mapLink';

const SPACE_ID = '3f2b8c1e-9d4a-4b6f-8a57-0c1d2e3f4a5b';
const space = createDummySpaceMin(1);
const coordinates = { latitude: 52, longitude: 13 };
const page = { name: 'GENERIC_WEB_VIEW', url: expect.stringMatching(/^http/) };
const profile = (userID: string) => ({ name: 'PROFILE', userID });
const singleSpace = (commentsOpen: boolean) => ({
  name: 'SINGLETON_SPACE_FEED',
  selectedSpaceID: SPACE_ID,
  commentsOpen,
});

function expectScreen(screen: LinkedScreen | undefined, expected: object): void {
  expect(screen).toMatchObject(expected);
  expect(Object.keys(SCREENS)).toContain(screen?.name);
}

type Opening = Exclude<keyof NavigationActions, 'goBack' | 'transitionBack' | 'popScreensUntil'>;

/** A new action does not compile until it has a row. */
const ACTIONS: { [Name in Opening]: [Parameters<NavigationActions[Name]>, LinkedScreen] } = {
  goToTermsAndConditions: [[], page],
  goToCommunityGuidelines: [[], page],
  goToPrivacyPrinciples: [[], page],
  goToLicenses: [[], page],
  goToDiscord: [[], page],
  goToURLScreen: [['https://example.com'], page],
  goToSettings: [[], { name: 'SETTINGS' }],
  goToInvitations: [[], { name: 'REFERRAL_INVITATIONS' }],
  goToFlags: [[], { name: 'FLAGS' }],
  goToNotifications: [[], { name: 'NOTIFICATIONS' }],
  goToDeleteAccount: [[], { name: 'DELETE_ACCOUNT' }],
  goToProfile: [[], profile('me')],
  transitionToProfile: [[], profile('me')],
  goToUserProfile: [['u'], profile('u')],
  goToEditProfile: [[], { name: 'EDIT_PROFILE' }],
  goToFollowerScreen: [[true], { name: 'FOLLOWER_SCREEN', onFollowers: true }],
  goToEditSpace: [['s'], { name: 'SPACE_EDIT', spaceID: 's', publishFlow: false }],
  goToPublish: [['s'], { name: 'SPACE_PUBLISH', spaceID: 's', publishFlow: true }],
  goToUpload: [['c'], { name: 'SPACE_UPLOAD', sessionIdentifier: 'c' }],
  goToUploadProgress: [['c'], { name: 'SPACE_UPLOAD_PROGRESS', sessionIdentifier: 'c' }],
  goToSpaceProcessing: [['Park', coordinates], { name: 'SPACE_PROCESSING', spaceName: 'Park', coordinates }],
  goToNameSpace: [['c'], { name: 'NAME_SPACE', sessionID: 'c' }],
  goToSelectPOI: [['c'], { name: 'SELECT_POI', sessionID: 'c' }],
  goToUpdateSpaceName: [['s'], { name: 'UPDATE_SPACE_NAME', spaceID: 's' }],
  goToUpdateSpacePOI: [['s'], { name: 'UPDATE_SPACE_POI', spaceID: 's' }],
  goToSpaceFeed: [['s'], { name: 'SPACE_FEED', selectedFeed: 'POPULAR', selectedSpaceIDPopular: 's' }],
  goToUserSpaceFeed: [['u', 's'], { name: 'USER_SPACE_FEED', userID: 'u', selectedSpaceID: 's' }],
  goToLocationSpaceFeed: [['p'], { name: 'LOCATION_SPACE_FEED', placeID: 'p' }],
  goToHashTagSpaceFeed: [['art'], { name: 'HASHTAG_SPACE_FEED', hashTag: 'art' }],
  goToRemotePlay: [[space, 'Composer'], { name: 'REMOTE_PLAY', space, layerName: 'Composer' }],
  goToRemixCollection: [['s'], { name: 'REMIX_COLLECTION', remixParentID: 's' }],
  goToTrailerProcessing: [['s'], { name: 'TRAILER_PROCESSING', spaceID: 's' }],
  goToRemixTrailerProcessing: [['s'], { name: 'REMIX_TRAILER_PROCESSING', spaceID: 's' }],
  goToSpaceLog: [[], { name: 'SPACE_LOG' }],
  goToARPlay: [['Composer', 'a', 's'], { name: 'AR_PLAY', layerName: 'Composer', anchor: 'a', spaceID: 's' }],
};

test.each(Object.entries(ACTIONS))('%s opens a registered screen', async (action, [args, expected]) => {
  replace(permissions, { request: async () => 'authorized' });
  const landing = { name: 'LANDING' } as const;
  const stack = new ScreenStack({ initialScreen: landing, defaultScreen: landing, isRegistered: () => true });
  const state = { userID: 'me', enableAnimatedScreens: false, isCapturing: () => false };
  const open = createNavigationActions(stack.getTop().navigator, state)[action as Opening];
  await Reflect.apply(open, undefined, args);
  expectScreen(stack.getTop().screen, expected);
});

function readLink(link: string): LinkedScreen {
  if (link.startsWith('https:')) return (readSystemUrl(link) as { screen: LinkedScreen }).screen;
  const { paths, query } = parseUrl(link);
  return { ...query, name: paths.at(-1) ?? '' };
}

test.each([
  [`https://plenoro.example/s/${encodeUuidToShortId(SPACE_ID)}`, singleSpace(false)],
  [`https://plenoro.example/space/${SPACE_ID}`, singleSpace(false)],
  [`/mapfeed?deeplinkSpaceID=${SPACE_ID}`, singleSpace(false)],
  [`/mapfeed?deeplinkSpaceID=${SPACE_ID}&commentsTargetID=c`, singleSpace(true)],
  ['/mapfeed', { name: 'SPACE_FEED', selectedFeed: 'POPULAR' }],
  ['/user?userID=u', profile('u')],
])('the link %s opens a registered screen', (link, expected) =>
  expectScreen(mapLink(readLink(link)), expected),
);

const published = { id: SPACE_ID, privacy: 'PUBLIC' };
const onSpace = { id: 'c', object: published };
const onComment = { id: 'l', object: onSpace };

/** A failed space has nothing to open. */
const TOPICS: Record<Exclude<NotificationTopic, 'SPACE_FAILED'>, [item: object | null, LinkedScreen]> = {
  SPACE_READY: [
    { ...published, privacy: 'PRIVATE' },
    { name: 'SPACE_EDIT', spaceID: SPACE_ID },
  ],
  SPACE_TRAILER_READY: [published, singleSpace(false)],
  SPACE_PUBLISHED: [published, singleSpace(false)],
  SPACE_REMIXED: [published, singleSpace(false)],
  SPACE_LIKED: [onSpace, singleSpace(false)],
  SPACE_MENTION_CREATED: [onSpace, singleSpace(false)],
  SPACE_COMMENTED: [onSpace, singleSpace(true)],
  COMMENT_LIKED: [onComment, singleSpace(true)],
  COMMENT_MENTION_CREATED: [onComment, singleSpace(true)],
  USER_FOLLOWED: [null, profile('u')],
  REGISTRATION_CODE_CLAIMED: [null, profile('u')],
  MORE_CODES_REQUEST_ACCEPTED: [null, { name: 'REFERRAL_INVITATIONS' }],
};

test.each(Object.entries(TOPICS))(
  'a %s notification opens a registered screen',
  (topic, [item, expected]) => {
    const notification = { ...createDummyNotification('n'), topic, item, from: { id: 'u' } };
    expectScreen(resolveScreen(notification as never), expected);
  },
);
