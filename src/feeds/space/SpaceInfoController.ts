import { type ReactNode, useContext, useState } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { slideTransitions } from '#/app/navigation/slideTransitions';
import { VeskContext } from '#/app/services/VeskContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { useCreateSubscription, useDeleteSubscription } from '#/data/follows/followContainers';
import { useCreateLike, useDeleteLike } from '#/data/likes/likeContainers';
import { isLiked } from '#/data/likes/optimisticLikeIDs';
import { isDraft } from '#/data/spaces/privacySettings';
import { getRemixCollectionParentID } from '#/data/spaces/spaceHelpers';
import type { SpaceMin } from '#/data/types';
import { haptics } from '#/platform/haptics';
import { ChannelLogger } from '#/runtime/logging/log';
import { useDebounced } from '#/ui/panelKit/useDebounced';
import { useShare } from '../share/Share';
import { getShareArgs } from '../share/shareArgs';

const log = new ChannelLogger('SpaceInfo');

const DEBOUNCE_MS = 500;
const LAYER_NAME = 'Composer';

/**
 * Debounces an action that sets a flag of a cached record. Returns the value that the tap asked for until the
 * request has settled, so that the button responds at once, and the function to call on a tap.
 */
function useDebouncedChange(change: () => Promise<unknown>) {
  const [requested, setRequested] = useState<{ value: boolean }>();
  const send = useDebounced((request: { value: boolean }) => {
    change()
      .catch((error) => log.info('The change was not made', error))
      .finally(() => setRequested((latest) => (latest === request ? undefined : latest)));
    haptics.impact('medium');
  }, DEBOUNCE_MS);
  const tap = (value: boolean) => {
    const request = { value };
    setRequested(request);
    send(request);
  };
  return [requested?.value, tap] as const;
}

function useSocialActions(space: SpaceMin) {
  const { id, creator } = space;
  const user = useContext(LoggedInContext);
  const { analytics } = useContext(VeskContext);
  const { createLike } = useCreateLike({ creator: user });
  const { deleteLike } = useDeleteLike();
  const { createSubscriptionWithUser } = useCreateSubscription();
  const { deleteSubscriptionWithUser } = useDeleteSubscription();

  const [likeRequested, tapLike] = useDebouncedChange(() => {
    analytics.logEvent('like', { id });
    return createLike(space);
  });
  const [unlikeRequested, tapUnlike] = useDebouncedChange(() => {
    analytics.logEvent('unlike', { id });
    return deleteLike(space);
  });
  const isFollowing = Boolean(creator.mySubscriptionID);
  const [followRequested, tapFollow] = useDebouncedChange(() => {
    const sent = (isFollowing ? deleteSubscriptionWithUser : createSubscriptionWithUser)(creator, user);
    analytics.logEvent(isFollowing ? 'unsubscribe_user' : 'subscribe_user', {
      id: creator.id,
      onPage: 'space',
    });
    return sent;
  });

  const like = () => tapLike(true);
  const unlike = () => tapUnlike(false);
  const isCachedLiked = isLiked(space);
  const liked = (isCachedLiked ? unlikeRequested : likeRequested) ?? isCachedLiked;
  return {
    user,
    liked,
    likeCount: Math.max(0, (space.likes?.totalCount ?? 0) + Number(liked) - Number(isCachedLiked)),
    // Decided by the cached record, so that a burst of taps repeats one action.
    toggleLike: isCachedLiked ? unlike : like,
    following: followRequested ?? isFollowing,
    toggleSubscribe: () => tapFollow(!isFollowing),
  };
}

function useNavigationActions(space: SpaceMin) {
  const { id, creator } = space;
  const go = useContext(PlenoroNavigatorContext);
  const { analytics } = useContext(VeskContext);
  const screenAnalytics = useContext(AnalyticsContext);
  const { left, right } = slideTransitions(useContext(FlagsContext).settings.enableAnimatedScreens);
  return {
    goToUserProfile() {
      screenAnalytics.logEvent('open_my_profile');
      go.goToUserProfile(creator.id, left);
      analytics.logEvent('open_user_profile', { username: creator.username });
    },
    goToOtherUserProfile: (userID: string) => go.goToUserProfile(userID, left),
    goToHashTagSpaceFeed(hashTag: string) {
      screenAnalytics.logEvent('select_hastag_from_caption', { hashTag });
      go.goToHashTagSpaceFeed(hashTag, left);
    },
    enterSpaceRemote() {
      go.goToRemotePlay(space, LAYER_NAME, right);
      analytics.logEvent('open_web_view', { id });
    },
    enterSpaceAR() {
      go.goToARPlay(LAYER_NAME, `session_${space.sessionID}`, id);
      analytics.logEvent('open_ar_composer', { id });
    },
    goToRemixCollection() {
      go.goToRemixCollection(getRemixCollectionParentID(space), right);
      analytics.logEvent('remix_go_to_collection', { space: id, remixParentID: space.remixParentID });
    },
    goToLocationSpaceFeed() {
      const placeID = space.pointOfInterest?.id;
      if (!placeID) return;
      go.goToLocationSpaceFeed(placeID, right);
      analytics.logEvent('feed_press_poi', { space: id, placeID });
    },
  };
}

interface Options {
  space: SpaceMin;
  openComments?(): void;
  openShare?(): void;
}

function useSpaceInfo({ space, openComments, openShare }: Options) {
  const { id } = space;
  const { analytics } = useContext(VeskContext);
  const { enableAR, enableRemix, enableHideFeedMap, enableHashTags } = useContext(FlagsContext).settings;
  const { shareNative, loading: shareLoading } = useShare();
  const social = useSocialActions(space);
  const isOwnSpace = social.user.id === space.creator.id;

  const open = (openDrawer: (() => void) | undefined, event: string) => {
    if (!openDrawer) return;
    openDrawer();
    analytics.logEvent(event, { id });
  };
  const nativeShare = () => {
    // Async, so that an invalid id rejects instead of throwing in the press handler.
    const share = async () => shareNative(getShareArgs(space));
    share().catch((error) => log.warn('Failed to share a space', error));
    analytics.logEvent('share', { id });
  };

  return {
    ...social,
    ...useNavigationActions(space),
    enableAR,
    enableRemix,
    enableHideFeedMap,
    enableHashTags,
    shareDisabled: isDraft(space.privacy),
    shareLoading,
    comment: () => open(openComments, 'open_comment'),
    // The app's sheet offers the video, which other users may only have with a watermark.
    share: () =>
      isOwnSpace || space.watermarkTrailerPlaybackID ? open(openShare, 'open_share') : nativeShare(),
  };
}

export type SpaceInfoState = ReturnType<typeof useSpaceInfo>;

/** The state and actions of a space's overlay. */
export function SpaceInfoController({
  children,
  ...options
}: Options & { children: (state: SpaceInfoState) => ReactNode }): ReactNode {
  return children(useSpaceInfo(options));
}
