import { type Ref, useContext, useEffect, useImperativeHandle, useMemo, useState } from 'react';
import { PlenoroNavigatorContextContainer } from '#/app/actions/PlenoroNavigatorContext';
import { AuthContext } from '#/app/contexts/AuthContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import { VeskContext } from '#/app/services/VeskContext';
import { NETWORK_STATES, OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { HandlesBackPress, PropsOfScreen } from '#/core/types/Navigator';
import { PlacesContainer } from '#/data/lists/places';
import { PendingSpacesCountContainer } from '../space/PendingSpacesCountContainer';
import { FEEDS } from '../state/feeds';
import { SpaceContext, SpaceContextContainer } from '../state/SpaceContext';
import { useSetSelectedFeedWithRefetchController } from '../state/useSetSelectedFeedWithRefetchController';
import { feedRun } from './feedRun';
import { useFollowingFeedSource, useNewestFeedSource, usePopularFeedSource } from './feedSources';
import { SpaceFeedPresentational } from './SpaceFeedPresentational';
import { useFeedNavigationActions } from './useFeedNavigationActions';
import { useFeedScreenProps } from './useFeedScreenProps';
import { useFirstTrailer } from './useFirstTrailer';

type Props = PropsOfScreen<'SPACE_FEED'>;

function SpaceFeedScreenBody({
  navigator,
  selectedFeed = FEEDS.POPULAR,
  ...props
}: Props & { numProfileNotifications: number }) {
  const myUser = useContext(LoggedInContext);
  const { updateUser } = useContext(AuthContext);
  const { networkState, goOnline } = useContext(NetworkStateContext);
  const { analytics } = useContext(VeskContext);
  const { blockedSpaces } = useContext(SpaceContext);
  const { enableHideGPSPin, enableOfflineMode, enableHideFeedMap, preloadAllSpaces } =
    useContext(FlagsContext).settings;
  const { setScreenProps, ...drawerSetters } = useFeedScreenProps(navigator);
  const actions = useFeedNavigationActions(navigator);
  const firstTrailer = useFirstTrailer();
  const isOffline = networkState === NETWORK_STATES.OFFLINE;
  const isOfflineUser = myUser.id === OFFLINE_USER_ID;

  const [fetchPolicy] = useState(
    feedRun.isFirstRender && !isOffline ? ('cache-and-network' as const) : ('cache-first' as const),
  );
  useEffect(() => {
    feedRun.isFirstRender = false;
  }, []);

  const blocked = useMemo(() => new Set(blockedSpaces), [blockedSpaces]);
  const sourceOptions = (
    selection: 'selectedSpaceID' | 'selectedSpaceIDPopular' | 'selectedSpaceIDFollowing',
  ) => ({
    fetchPolicy,
    waitsWhileHidden: firstTrailer.isStarting && fetchPolicy === 'cache-and-network',
    selectedFeed,
    analytics,
    blockedSpaces: blocked,
    // The network can be back while the user is still the placeholder, which only `updateUser` replaces.
    onRefresh: () => (isOffline || isOfflineUser) && goOnline(updateUser),
    selectedSpaceID: props[selection],
    setSelectedSpaceID: (id: string | undefined) => setScreenProps({ [selection]: id }),
  });
  const feeds = {
    selectedFeed,
    followingFeedProps: useFollowingFeedSource(myUser, sourceOptions('selectedSpaceIDFollowing')),
    popularFeedProps: usePopularFeedSource({
      ...sourceOptions('selectedSpaceIDPopular'),
      fetchPolicy: feedRun.isPopularPreloaded ? 'cache-first' : fetchPolicy,
    }),
    newestFeedProps: useNewestFeedSource(sourceOptions('selectedSpaceID')),
  };
  const { setSelectedFeedWithRefetch } = useSetSelectedFeedWithRefetchController({
    ...feeds,
    setSelectedFeed: (feed) => feed !== selectedFeed && setScreenProps({ selectedFeed: feed }),
    analytics,
  });

  return (
    <>
      {preloadAllSpaces && <PlacesContainer text="" />}
      <SpaceFeedPresentational
        {...props}
        {...feeds}
        {...actions}
        {...firstTrailer}
        {...drawerSetters}
        setSelectedFeed={setSelectedFeedWithRefetch}
        myUser={myUser}
        analytics={analytics}
        enableHideGPSPin={enableHideGPSPin}
        enableOfflineMode={enableOfflineMode}
        enableHideFeedMap={enableHideFeedMap}
        disableNavigation={isOffline && isOfflineUser && enableOfflineMode}
      />
    </>
  );
}

/** The first screen of a signed-in user: the following, popular and newest feeds. */
export function SpaceFeedScreenComponent({ ref, ...props }: Props & { ref?: Ref<HandlesBackPress> }) {
  const { navigator, commentsOpen } = props;
  useImperativeHandle(ref, () => ({
    handleBackPress(defaultHandler) {
      if (commentsOpen) navigator.setScreenProps({ commentsOpen: false });
      else defaultHandler();
    },
  }));
  return (
    <SpaceContextContainer>
      <PlenoroNavigatorContextContainer navigator={navigator}>
        <PendingSpacesCountContainer>
          {(count) => <SpaceFeedScreenBody {...props} numProfileNotifications={count} />}
        </PendingSpacesCountContainer>
      </PlenoroNavigatorContextContainer>
    </SpaceContextContainer>
  );
}
