import type { SpaceListState } from './SpaceListState';

/** The three feeds of the main screen, in the order of their pages. */
export const FEEDS = { FOLLOWING: 'FOLLOWING', POPULAR: 'POPULAR', NEWEST: 'NEWEST' } as const;

export type FeedKind = keyof typeof FEEDS;

export const FEED_KINDS: readonly FeedKind[] = Object.values(FEEDS);

export const getFeedIndexes = (): Record<FeedKind, number> => ({ FOLLOWING: 0, POPULAR: 1, NEWEST: 2 });

/** The list and the request state of one main feed. */
export interface FeedProps {
  /** Without blocked spaces. Absent while the feed has no spaces. */
  spaceListState: SpaceListState | undefined;
  /** The first page is loading and nothing is cached. */
  loading: boolean;
  refetching: boolean;
  refetch(): void;
  fetchMore(): void;
  /** The server has newer content than the loaded list. */
  hasNewerVersion: boolean;
  error: Error | undefined;
  pageError: Error | undefined;
}

export interface AllFeedProps {
  selectedFeed: FeedKind;
  popularFeedProps: FeedProps;
  newestFeedProps: FeedProps;
  followingFeedProps: FeedProps;
}

/** Returns undefined for an unknown feed, which a link can name. */
export function getSelectedFeedProps(feeds: AllFeedProps): FeedProps | undefined {
  return new Map<FeedKind, FeedProps>([
    [FEEDS.FOLLOWING, feeds.followingFeedProps],
    [FEEDS.POPULAR, feeds.popularFeedProps],
    [FEEDS.NEWEST, feeds.newestFeedProps],
  ]).get(feeds.selectedFeed);
}
