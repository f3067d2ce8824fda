import type { Analytics } from '#/core/types/Analytics';
import { useStableCallback } from '#/ui/useStableCallback';
import { type AllFeedProps, type FeedKind, getSelectedFeedProps } from './feeds';

/** Lets the scroll to the top start before the list is replaced. */
const REFETCH_DELAY_MS = 20;

interface Options extends AllFeedProps {
  setSelectedFeed(feed: FeedKind): void;
  analytics: Pick<Analytics, 'logEvent'>;
}

/** Switches feeds. Selecting the feed that is already shown scrolls it to the top and reloads it. */
export function useSetSelectedFeedWithRefetchController({ setSelectedFeed, analytics, ...feeds }: Options) {
  const setSelectedFeedWithRefetch = useStableCallback((feed: FeedKind) => {
    const shown = getSelectedFeedProps(feeds);
    const event = { feed, versionIndicatorShown: shown?.hasNewerVersion ?? false };
    if (shown && feed === feeds.selectedFeed) {
      shown.spaceListState?.setSelectedSpaceIndex(0);
      setTimeout(() => {
        shown.refetch();
        shown.spaceListState?.clearSelectedSpaceIndex();
      }, REFETCH_DELAY_MS);
      analytics.logEvent('scroll_to_top', event);
    } else {
      analytics.logEvent('switch_to_feed', event);
    }
    setSelectedFeed(feed);
  });
  return { setSelectedFeedWithRefetch };
}
