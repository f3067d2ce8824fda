import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import type { NotificationTopic } from '#/data/schema';
import { isDraft } from '#/data/spaces/privacySettings';
import type { Notification } from '#/data/types';

interface Item {
  id?: string;
  deletedAt?: string | null;
  privacy?: string | null;
  object?: Item | null;
}

const space = (id = '', commentsOpen = false): ScreenDescriptor => ({
  name: 'SINGLETON_SPACE_FEED',
  selectedSpaceID: id,
  commentsOpen,
  shareOpen: false,
  mapExpanded: false,
});

export { space as singleSpaceFeed };

const readySpace = ({ id, deletedAt, privacy }: Item): ScreenDescriptor =>
  !deletedAt && isDraft(privacy) ? { name: 'SPACE_EDIT', spaceID: id ?? '', publishFlow: true } : space(id);

const sender = (_: Item, from = ''): ScreenDescriptor => ({
  name: 'PROFILE',
  userID: from,
  skipUpdate: false,
});

type Resolve = (item: Item, from?: string) => ScreenDescriptor;

const SCREENS = new Map<NotificationTopic, Resolve>([
  ['SPACE_READY', readySpace],
  ['SPACE_TRAILER_READY', readySpace],
  ['SPACE_LIKED', ({ object }) => space(object?.id)],
  ['SPACE_COMMENTED', ({ object }) => space(object?.id, true)],
  ['SPACE_PUBLISHED', ({ id }) => space(id)],
  ['SPACE_REMIXED', ({ id }) => space(id)],
  ['USER_FOLLOWED', sender],
  ['COMMENT_LIKED', ({ object }) => space(object?.object?.id, true)],
  ['COMMENT_MENTION_CREATED', ({ object }) => space(object?.object?.id, true)],
  ['SPACE_MENTION_CREATED', ({ object }) => space(object?.id)],
  ['REGISTRATION_CODE_CLAIMED', sender],
  ['MORE_CODES_REQUEST_ACCEPTED', () => ({ name: 'REFERRAL_INVITATIONS' })],
]);

/** Returns the target screen of a notification, if any. */
export function resolveScreen(notification: Pick<Notification, 'topic' | 'item' | 'from'>) {
  return SCREENS.get(notification.topic)?.((notification.item ?? {}) as Item, notification.from?.id);
}
