import { useCallback } from 'react';
import type { LoggedInUser } from '#/app/contexts/LoggedInContext';
import type { Analytics } from '#/core/types/Analytics';
import { Announcements } from '../prompts/Announcements';
import { InAppRatingPrompt } from '../prompts/InAppRatingPrompt';
import { FeedNavigation } from '../space/FeedNavigation';
import { type AllFeedProps, type FeedKind, getFeedIndexes, getSelectedFeedProps } from '../state/feeds';
import { FeedFrame, type FeedFrameProps } from './FeedFrame';
import { FeedSelectButtons } from './FeedSelectButtons';
import { MultiFeed } from './MultiFeed';
import type { FeedNavigationActions } from './useFeedNavigationActions';
import type { FirstTrailer } from './useFirstTrailer';

interface Props extends AllFeedProps, FirstTrailer, FeedFrameProps, FeedNavigationActions {
  setSelectedFeed(feed: FeedKind): void;
  myUser: LoggedInUser;
  numProfileNotifications: number;
  analytics: Analytics;
  enableOfflineMode: boolean;
  disableNavigation: boolean;
}

/** The view of the main feed screen. */
export function SpaceFeedPresentational(props: Props) {
  const { myUser, followingFeedProps: following, popularFeedProps: popular, newestFeedProps: newest } = props;
  const { disableNavigation, enableHideFeedMap, onTapInviteFriends } = props;
  const shown = getSelectedFeedProps(props);
  const selectedFeedIndex = shown ? getFeedIndexes()[props.selectedFeed] : 0;
  const inviteFromBar = useCallback(() => onTapInviteFriends('feed_nav'), [onTapInviteFriends]);
  return (
    <FeedFrame
      {...props}
      testID="space_feed_container"
      spaceListState={shown?.spaceListState}
      lists={
        <MultiFeed
          {...props}
          selectedFeedIndex={selectedFeedIndex}
          onTapInviteFriends={props.onTapFollowingFeedInviteFriends}
          hasNoFollowing={myUser.following?.totalCount === 0}
        />
      }
      prompts={
        <>
          <InAppRatingPrompt userID={myUser.id} />
          {/* It would take the focus from a comment that is being typed. */}
          {!props.commentsOpen && !props.shareOpen && <Announcements goToURLScreen={props.goToURLScreen} />}
        </>
      }
    >
      <FeedNavigation
        myUser={myUser}
        numProfileNotifications={props.numProfileNotifications}
        onTapUserAvatar={props.onTapUserAvatar}
        onTapCappingButton={props.onTapCappingButton}
        onTapNotifications={props.onTapNotifications}
        onTapSearch={props.onTapSearch}
        onTapInviteFriends={inviteFromBar}
        analytics={props.analytics}
        disableNavigation={disableNavigation}
        enableHideFeedMap={enableHideFeedMap}
      />
      <FeedSelectButtons
        selectedFeedIndex={selectedFeedIndex}
        setSelectedFeed={props.setSelectedFeed}
        isRefetching={following.refetching || popular.refetching || newest.refetching}
        followingFeedHasNewerVersion={following.hasNewerVersion}
        popularFeedHasNewerVersion={popular.hasNewerVersion}
        newestFeedHasNewerVersion={newest.hasNewerVersion}
        disableNavigation={disableNavigation}
        enableHideFeedMap={enableHideFeedMap}
      />
    </FeedFrame>
  );
}
