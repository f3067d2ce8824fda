import { expect, test } from 'vitest';
import { popularFeed } from '#/app/links/popularFeed';
import { mapLink } from './mapLink';

test.each([
  [{ name: 'mapfeed' }, popularFeed],
  [
    { name: 'mapfeed', deeplinkSpaceID: 42, commentsTargetID: 'c1' },
    { name: 'SINGLETON_SPACE_FEED', selectedSpaceID: '42', commentsOpen: true, shareOpen: false },
  ],
  [
    { name: 'user', userID: 'u1' },
    { name: 'PROFILE', userID: 'u1' },
  ],
  [{ name: 'NOTIFICATIONS' }, { name: 'NOTIFICATIONS' }],
])('maps the link %j to %j', (link, screen) => expect(mapLink(link)).toEqual(screen));
