import { randomUUID } from 'node:crypto';
import type { NotificationRow, SpaceRow } from './rows';
import type { Store } from './Store';
import { isPublic } from './spaces';

type NewNotification = Pick<NotificationRow, 'topic' | 'itemType' | 'itemID'> & { to: string; from?: string };

/** Creates a notification, unless the recipient caused the event. */
export function notify(store: Store, { to, from, ...notification }: NewNotification): void {
  if (to === from) return;
  store.insert('notifications', {
    id: randomUUID(),
    toID: to,
    fromID: from ?? null,
    createdAt: store.time(),
    ...notification,
  });
}

/** Notifies the users mentioned in a caption, once the space is no longer a draft. */
export function notifyMentioned(store: Store, space: SpaceRow): void {
  if (space.privacy === 'PRIVATE') return;
  const mentions = store.all<{ id: string; userID: string }>(
    `SELECT id, userID FROM mentions WHERE objectID = :id
     AND NOT EXISTS (SELECT 1 FROM notifications WHERE itemID = mentions.id)`,
    { id: space.id },
  );
  for (const { id, userID } of mentions) {
    const notification = { topic: 'SPACE_MENTION_CREATED', itemType: 'Mention', itemID: id } as const;
    notify(store, { to: userID, from: space.creatorID, ...notification });
  }
}

/** Notifies the creator's followers and the remixed space's owner when a space first becomes public. */
export function notifyPublished(store: Store, space: SpaceRow): void {
  if (!isPublic(space)) return;
  const alreadyNotified = store.get(
    "SELECT 1 FROM notifications WHERE itemID = :id AND topic IN ('SPACE_PUBLISHED', 'SPACE_REMIXED')",
    { id: space.id },
  );
  if (alreadyNotified) return;
  const item = { from: space.creatorID, itemType: 'Space', itemID: space.id } as const;
  const followers = store.all<{ creatorID: string }>(
    'SELECT creatorID FROM subscriptions WHERE objectID = :id',
    { id: space.creatorID },
  );
  for (const { creatorID } of followers) notify(store, { to: creatorID, topic: 'SPACE_PUBLISHED', ...item });
  const parent = store.get<SpaceRow>('SELECT * FROM spaces WHERE id = :id', { id: space.remixParentID });
  if (parent) notify(store, { to: parent.creatorID, topic: 'SPACE_REMIXED', ...item });
}
