import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';

/** The initial screen, and the fallback for links. */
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
