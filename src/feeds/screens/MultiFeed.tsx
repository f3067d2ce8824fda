import { useContext, useEffect, useMemo } from 'react';
import { View } from 'react-native';
import { MovingFrame } from '#/platform/motion';
import { getEarlyPlayer } from '#/platform/video/getEarlyPlayer';
import { inertProps } from '#/ui/accessibilityProps';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { HorizontalSwiper } from '#/ui/appKit/HorizontalSwiper';
import {
  type AllFeedProps,
  FEED_KINDS,
  FEEDS,
  type FeedKind,
  type FeedProps,
  getSelectedFeedProps,
} from '../state/feeds';
import type { FeedFrameProps } from './FeedFrame';
import { FeedList, getResponsiveFeedStyles } from './FeedList';
import { NoFollowingFeed } from './NoFollowingFeed';
import type { FirstTrailer } from './useFirstTrailer';

/** A failed feed shows as a list, which has the offline panel. */
const showsFollowingList = (feed: FeedProps, hasNoFollowing: boolean): boolean =>
  Boolean(feed.error || (!hasNoFollowing && (feed.loading || feed.refetching || feed.spaceListState)));

interface Props
  extends AllFeedProps,
    FirstTrailer,
    Pick<FeedFrameProps, 'mapExpanded' | 'setCommentsOpen' | 'setShareOpen' | 'enableHideFeedMap'> {
  selectedFeedIndex: number;
  setSelectedFeed(feed: FeedKind): void;
  onTapInviteFriends(location: string): void;
  hasNoFollowing: boolean;
  enableOfflineMode: boolean;
  disableNavigation: boolean;
}

/** The three feeds side by side, in a swiper. */
export function MultiFeed(props: Props) {
  const Dimensions = useContext(DimensionsContext);
  const { width } = Dimensions;
  const { isStarting, endHeadStart } = props;
  const { height } = getResponsiveFeedStyles(Dimensions, props).feedStyle;
  const positions = useMemo(() => FEED_KINDS.map((_, index) => -index * width), [width]);

  // The first player claims the early one. If the feed loads without a player, or is left, that must not cover the app.
  const isLoading = props.popularFeedProps.loading;
  useEffect(() => {
    const close = () => getEarlyPlayer()?.close();
    return isLoading ? close : close();
  }, [isLoading]);

  function renderPage(kind: FeedKind, focused: boolean) {
    const feed = getSelectedFeedProps({ ...props, selectedFeed: kind }) as FeedProps;
    if (kind === FEEDS.FOLLOWING && !showsFollowingList(feed, props.hasNoFollowing)) {
      return (
        <NoFollowingFeed
          height={height}
          onTapInviteFriends={() => props.onTapInviteFriends('following_space_feed')}
        />
      );
    }
    return (
      <FeedList
        testID={`${kind.toLowerCase()}_space_feed`}
        spaceListState={feed.spaceListState}
        // The list must not slide in under a trailer that is already in place.
        loading={feed.loading && !getEarlyPlayer()}
        refreshing={feed.refetching}
        onRefresh={feed.refetch}
        onEndReached={feed.fetchMore}
        error={feed.error}
        pageError={feed.pageError}
        expanded={!props.mapExpanded}
        focused={focused}
        selectedOnly={isStarting}
        onPlaying={endHeadStart}
        showScrollOnLoadAnimation
        setCommentsOpen={props.setCommentsOpen}
        setShareOpen={props.setShareOpen}
        enableOfflineMode={props.enableOfflineMode}
        enableHideFeedMap={props.enableHideFeedMap}
      />
    );
  }

  return (
    <MovingFrame style={{ width, height }}>
      <HorizontalSwiper
        testID="spacefeed_horizontal_swiper"
        disabled={props.disableNavigation}
        duration={300}
        animationThreshold={80}
        height={height}
        width={width * FEED_KINDS.length}
        positions={positions}
        positionIndex={props.selectedFeedIndex}
        onIndexChanged={(index) => props.setSelectedFeed(FEED_KINDS[index] as FeedKind)}
      >
        {() =>
          FEED_KINDS.map((kind, index) => {
            const focused = index === props.selectedFeedIndex;
            return (
              <View
                key={kind}
                aria-hidden={!focused}
                {...inertProps(!focused)}
                style={{ position: 'absolute', left: index * width, width, height }}
              >
                {(focused || !isStarting) && renderPage(kind, focused)}
              </View>
            );
          })
        }
      </HorizontalSwiper>
    </MovingFrame>
  );
}
