import type { ScreenDescriptor } from '../types/ScreenDescriptor';

/** Where the app starts, and where it ends up when a link names nothing better. */
export const popularFeed: ScreenDescriptor = {
  name: 'SPACE_FEED',
  selectedSpaceID: undefined,
  selectedSpaceIDPopular: undefined,
  selectedSpaceIDFollowing: undefined,
  selectedFeed: 'POPULAR',
  commentsOpen: false,
  shareOpen: false,
  mapExpanded: false,
};
