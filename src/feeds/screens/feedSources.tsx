import { NetworkStatus, type WatchQueryFetchPolicy } from '@apollo/client';
import { type ReactNode, useMemo, useState } from 'react';
import type { LoggedInUser } from '#/app/contexts/LoggedInContext';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import type { Analytics } from '#/core/types/Analytics';
import { SpaceFeedLatestVersion } from '#/data/documents/feed';
import { useCuratedFeed } from '#/data/lists/CuratedFeedQuery';
import { useStableCallback } from '#/ui/useStableCallback';
import { FEEDS, type FeedKind, type FeedProps } from '../state/feeds';
import {
  isLatestVersionHigherThanFeed,
  isMoreRecentThanFeed,
  LatestFeedVersion,
  MostRecentSpaceUpdated,
} from '../state/newerContent';
import { UserFollowingTracker } from '../state/UserFollowingTracker';
import { useSpaceListState } from '../state/useSpaceListState';
import { FEED_VARIABLES } from './feedRun';

const SWIPE_THRESHOLD = 15;

interface SourceProps {
  fetchPolicy: WatchQueryFetchPolicy;
  /** Postpones the first request of a feed that is not the selected one. */
  waitsWhileHidden: boolean;
  selectedFeed: FeedKind;
  blockedSpaces: ReadonlySet<string>;
  /** Called with every refetch and page request. */
  onRefresh(): void;
  analytics: Analytics;
  selectedSpaceID: string | undefined;
  setSelectedSpaceID(id: string | undefined): void;
  children: (feedProps: FeedProps) => ReactNode;
}

type Query = ReturnType<typeof useCuratedFeed>;

interface FeedSourceProps extends SourceProps {
  kind: FeedKind;
  hasNewerVersion(query: Query): boolean;
  /** Reloads the feed when this user starts or stops following anyone. */
  trackedUser?: LoggedInUser;
}

function FeedSource({
  kind,
  fetchPolicy,
  blockedSpaces,
  onRefresh,
  analytics,
  trackedUser,
  ...props
}: FeedSourceProps) {
  const isWanted = !props.waitsWhileHidden || kind === props.selectedFeed;
  const [wasWanted, setWasWanted] = useState(isWanted);
  if (isWanted && !wasWanted) setWasWanted(true);
  const query = useCuratedFeed({ variables: FEED_VARIABLES[kind], fetchPolicy, skip: !wasWanted });
  const refetching = query.networkStatus === NetworkStatus.refetch;
  const spaces = useMemo(
    () => query.spaces.filter(({ id }) => !blockedSpaces.has(id)),
    [query.spaces, blockedSpaces],
  );
  const spaceListState = useSpaceListState({
    ...props,
    spaces,
    analytics,
    feed: props.selectedFeed,
    refetching,
    loading: query.loading,
  });

  // The client clears the error when a refetch starts; the offline panel stays until that has an outcome.
  const [error, setError] = useState(query.error);
  if (!refetching && error !== query.error) setError(query.error);

  const refetch = useStableCallback(() => {
    query.refetch();
    onRefresh();
    analytics.logEvent(ANALYTICS_EVENTS.FEED_REFRESH, { feed: kind });
  });
  const fetchMore = useStableCallback(() => {
    query.fetchMore();
    onRefresh();
  });

  return (
    <>
      {trackedUser && <UserFollowingTracker user={trackedUser} onChangeToOrFromZero={query.refetch} />}
      {props.children({
        spaceListState,
        loading: query.networkStatus === NetworkStatus.loading,
        refetching,
        refetch,
        fetchMore,
        hasNewerVersion: props.hasNewerVersion(query),
        error,
        pageError: query.pageError,
      })}
    </>
  );
}

export function PopularFeedSource(props: SourceProps) {
  const [latestVersion, setLatestVersion] = useState<string | null>();
  return (
    <>
      <LatestFeedVersion
        query={SpaceFeedLatestVersion}
        variables={FEED_VARIABLES.POPULAR}
        onDataReceived={({ getSpaceFeed }) => getSpaceFeed && setLatestVersion(getSpaceFeed.latestVersion)}
      />
      <FeedSource
        {...props}
        kind={FEEDS.POPULAR}
        hasNewerVersion={(query) => isLatestVersionHigherThanFeed(latestVersion, query.latestVersion)}
      />
    </>
  );
}

/** A feed that is ordered by time. Every write of its selection counts as a swipe. */
function ChronologicalFeedSource(props: Omit<FeedSourceProps, 'hasNewerVersion'>) {
  const [mostRecentUpdated, setMostRecentUpdated] = useState<string>();
  return (
    <MostRecentSpaceUpdated
      variables={FEED_VARIABLES[props.kind]}
      setMostRecentUpdated={setMostRecentUpdated}
      swipeThreshold={SWIPE_THRESHOLD}
    >
      {({ onSwipe }) => (
        <FeedSource
          {...props}
          hasNewerVersion={({ spaces }) => isMoreRecentThanFeed(mostRecentUpdated, spaces)}
          setSelectedSpaceID={(id) => {
            onSwipe();
            props.setSelectedSpaceID(id);
          }}
        />
      )}
    </MostRecentSpaceUpdated>
  );
}

export function NewestFeedSource(props: SourceProps) {
  return <ChronologicalFeedSource {...props} kind={FEEDS.NEWEST} />;
}

export function FollowingFeedSource({ myUser, ...props }: SourceProps & { myUser: LoggedInUser }) {
  return <ChronologicalFeedSource {...props} kind={FEEDS.FOLLOWING} trackedUser={myUser} />;
}
