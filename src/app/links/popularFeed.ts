import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';

/** Where the app starts, and where it ends up when a link names nothing better. */
export const popularFeed: ScreenDescriptor<'SPACE_FEED'> = {
  name: 'SPACE_FEED',
  selectedSpaceID: undefined,
  selectedSpaceIDPopular: undefined,
  selectedSpaceIDFollowing: undefined,
  selectedFeed: 'POPULAR',
  commentsOpen: false,
  shareOpen: false,
  mapExpanded: false,
};
