import { popularFeed } from '#/app/links/popularFeed';
import type { LinkedScreen } from '#/core/types/ScreenDescriptor';

/** Maps link names to screens. Any other name is already a screen name. */
export function mapLink(link: LinkedScreen): LinkedScreen {
  if (link.name === 'user') return { name: 'PROFILE', userID: link.userID };
  if (link.name !== 'mapfeed') return link;
  if (!link.deeplinkSpaceID) return popularFeed;
  return {
    name: 'SINGLETON_SPACE_FEED',
    selectedSpaceID: String(link.deeplinkSpaceID),
    commentsOpen: !!link.commentsTargetID,
    shareOpen: false,
  };
}
