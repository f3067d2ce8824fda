import type { ReactNode } from 'react';
import { FeedNavigationBackOnly } from '../space/FeedNavigation';
import type { SpaceListState } from '../state/SpaceListState';
import { FeedFrame, type FeedFrameProps } from './FeedFrame';
import { SingleFeedHeader } from './FeedHeader';
import { FeedList } from './FeedList';

export interface SingleListProps {
  testID: string;
  spaceListState: SpaceListState | undefined;
  /** The text of the header. Without one there is no header. */
  title?: string;
  spaceNotFoundError?: string;
  loading?: boolean;
  error?: unknown;
  refetching?: boolean;
  refetch?(): void;
  fetchMore?(): void;
  pageError?: Error;
  children?: ReactNode;
}

/** The view of every feed with a single list. */
export function BaseSpaceFeedPresentational(props: SingleListProps & FeedFrameProps & { back(): void }) {
  const { testID, spaceListState, title, refetching, enableHideFeedMap } = props;
  return (
    <FeedFrame
      {...props}
      testID={`${testID}_container`}
      lists={
        <FeedList
          testID={testID}
          expanded={!props.mapExpanded}
          spaceListState={spaceListState}
          spaceNotFoundError={props.spaceNotFoundError}
          loading={props.loading}
          error={props.error}
          refreshing={refetching}
          onRefresh={props.refetch}
          onEndReached={props.fetchMore}
          pageError={props.pageError}
          setCommentsOpen={props.setCommentsOpen}
          setShareOpen={props.setShareOpen}
          enableHideFeedMap={enableHideFeedMap}
        />
      }
    >
      {title !== undefined && (
        <SingleFeedHeader
          text={title}
          onPress={() => spaceListState?.setSelectedSpaceIndex(0)}
          fadeOut={refetching}
          hideGradient={enableHideFeedMap}
        />
      )}
      {props.children}
      <FeedNavigationBackOnly back={props.back} enableHideFeedMap={enableHideFeedMap} />
    </FeedFrame>
  );
}
