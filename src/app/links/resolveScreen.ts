/*
 * Looks up a notification's topic in a map of functions, each of which builds the target screen
 * from the item and the sender's ID. Where the space's ID is found depends on the topic: in the
 * item, in its object, or one level deeper.
 */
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

/** The feed screen that shows one space. */
export const singleSpaceFeed = (id = '', commentsOpen = false): ScreenDescriptor => ({
  name: 'SINGLETON_SPACE_FEED',
  selectedSpaceID: id,
  commentsOpen,
  shareOpen: false,
  mapExpanded: false,
});

/**
 * A space that is still a draft continues in the editor's publish flow, unless it has been
 * deleted.
 */
const readySpace = ({ id, deletedAt, privacy }: Item): ScreenDescriptor =>
  !deletedAt && isDraft(privacy)
    ? { name: 'SPACE_EDIT', spaceID: id ?? '', publishFlow: true }
    : singleSpaceFeed(id);

/**
 * The unused first parameter keeps the sender's ID in second place, as `Resolve` requires.
 */
const sender = (_: Item, from = ''): ScreenDescriptor => ({
  name: 'PROFILE',
  userID: from,
  skipUpdate: false,
});

type Resolve = (item: Item, from?: string) => ScreenDescriptor;

const SCREENS = new Map<NotificationTopic, Resolve>([
  ['SPACE_READY', readySpace],
  ['SPACE_TRAILER_READY', readySpace],
  ['SPACE_LIKED', ({ object }) => singleSpaceFeed(object?.id)],
  ['SPACE_COMMENTED', ({ object }) => singleSpaceFeed(object?.id, true)],
  ['SPACE_PUBLISHED', ({ id }) => singleSpaceFeed(id)],
  ['SPACE_REMIXED', ({ id }) => singleSpaceFeed(id)],
  ['USER_FOLLOWED', sender],
  ['COMMENT_LIKED', ({ object }) => singleSpaceFeed(object?.object?.id, true)],
  ['COMMENT_MENTION_CREATED', ({ object }) => singleSpaceFeed(object?.object?.id, true)],
  ['SPACE_MENTION_CREATED', ({ object }) => singleSpaceFeed(object?.id)],
  ['REGISTRATION_CODE_CLAIMED', sender],
  ['MORE_CODES_REQUEST_ACCEPTED', () => ({ name: 'REFERRAL_INVITATIONS' })],
]);

/** Returns the target screen of a notification, if any. */
export function resolveScreen(notification: Pick<Notification, 'topic' | 'item' | 'from'>) {
  // A null item becomes an empty object, which the functions can destructure; `SPACE_LIKED` then
  // yields an empty space ID. A topic without an entry gives undefined.
  return SCREENS.get(notification.topic)?.((notification.item ?? {}) as Item, notification.from?.id);
}
