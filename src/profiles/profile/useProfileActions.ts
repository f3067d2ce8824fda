import { useContext, useMemo } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { AuthContext } from '#/app/contexts/AuthContext';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import { UploadActionsContext } from '#/app/contexts/UploadManagerContext';
import { inviteByTextMessage } from '#/app/links/inviteByTextMessage';
import { slideTransitions } from '#/app/navigation/slideTransitions';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { SpaceListQuery } from '#/data/lists/SpaceFeedQuery';
import type { SpaceMin, UserProfileInfo } from '#/data/types';
import { Animations } from '#/ui/appKit/Animations';
import { deleteSession } from './deleteSession';
import type { ProcessingSpaceItem } from './profileTabs';

const { Configs } = Animations;

/** What the buttons and tiles of a profile do. The two layouts differ only in their transitions. */
export function useProfileActions(userID: string) {
  const go = useContext(PlenoroNavigatorContext);
  const analytics = useContext(AnalyticsContext);
  const uploads = useContext(UploadActionsContext);
  const { goOnline } = useContext(NetworkStateContext);
  const { updateUser } = useContext(AuthContext);
  const { enableAnimatedScreens: isAnimated, useMultiTabProfile: hasTabs } =
    useContext(FlagsContext).settings;

  return useMemo(() => {
    const card = isAnimated ? Configs.CardSlideUpTransition : undefined;
    const back = card ?? Configs.OldScreenSlideLeft;
    const toSpace = hasTabs ? back : slideTransitions(isAnimated).right;
    const toCapture = hasTabs ? back : (card ?? Configs.OldScreenSlideRight);
    return {
      goBack: () => go.goBack(back),
      goToSettings: () => go.goToSettings(isAnimated ? { transitionType: 'opacity' } : undefined),
      goToInvitations: () => go.goToInvitations(),
      goToEditProfile: () => go.goToEditProfile(),
      goToSpaceLog: () => void go.goToSpaceLog(),
      textFriends: () => inviteByTextMessage(),
      refresh: () => goOnline(updateUser),
      goToFollowerScreen(onFollowers: boolean, user: UserProfileInfo) {
        analytics.logEvent('follower_screen', { id: user.id });
        go.goToFollowerScreen(onFollowers, user, card);
      },
      selectSpace: (space: SpaceMin, query: SpaceListQuery | null) =>
        go.goToUserSpaceFeed(userID, space.id, toSpace, space.privacy, query ?? undefined),
      goToPublish: (spaceID: string) => go.goToEditSpace(spaceID, true, false, toSpace),
      goToProcessing({ id, name, coordinates, remixParentID }: ProcessingSpaceItem) {
        if (remixParentID) go.goToRemixTrailerProcessing(id, toCapture);
        else go.goToSpaceProcessing(name ?? '', coordinates, true, toCapture);
      },
      goToPending(identifier: string, isReady: boolean) {
        if (isReady) go.goToUpload(identifier, true, toCapture);
        else
          go.goToNameSpace(
            identifier,
            undefined,
            true,
            isAnimated ? Configs.None : Configs.OldScreenSlideRight,
          );
      },
      goToUploadProgress: (identifier: string) => go.goToUploadProgress(identifier, true, toCapture),
      deleteSession: (identifier: string) => deleteSession(identifier, uploads, analytics),
    };
  }, [go, analytics, uploads, goOnline, updateUser, isAnimated, hasTabs, userID]);
}

export type ProfileActions = ReturnType<typeof useProfileActions>;
