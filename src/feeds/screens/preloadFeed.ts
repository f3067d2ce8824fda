import { Image } from 'react-native';
import type { GraphQLClient } from '#/data/client/createGraphQLClient';
import { SpaceFeed } from '#/data/documents/feed';
import { nodesOf } from '#/data/lists/connections';
import { ChannelLogger } from '#/runtime/logging/log';
import { getPosterUrl } from '#/ui/mobile/streams';
import { BlockedSpaces } from '../state/BlockedSpaces';
import { FEED_VARIABLES, feedRun } from './feedRun';

const log = new ChannelLogger('PreloadFeed');

/** Loads the popular feed and its first poster while the rest of the app is still starting. */
export async function preloadFeed(client: GraphQLClient): Promise<void> {
  feedRun.isPopularPreloaded = true;
  try {
    const [{ data }, blocked] = await Promise.all([
      client.query({ query: SpaceFeed, variables: FEED_VARIABLES.POPULAR }),
      BlockedSpaces.getAllSpacesBlockedById(),
    ]);
    const first = nodesOf(data?.getSpaceFeed).find(({ id }) => !blocked.includes(id));
    // The view asks again, and handles a failure.
    if (first?.trailerPlaybackID) Image.prefetch(getPosterUrl(first.trailerPlaybackID)).catch(() => {});
  } catch (error) {
    // The screen asks again, and shows its own failure.
    log.warn('Failed to preload the feed', error);
  }
}
