import { randomUUID } from 'node:crypto';
import type { NotificationRow, SpaceRow } from './rows';
import type { Store } from './Store';
import { isPublic } from './spaces';

type News = Pick<NotificationRow, 'topic' | 'itemType' | 'itemID'> & { to: string; from?: string };

/** Tells a person what has happened. Nobody is told what they did themselves. */
export function notify(store: Store, { to, from, ...news }: News): void {
  if (to === from) return;
  store.insert('notifications', {
    id: randomUUID(),
    toID: to,
    fromID: from ?? null,
    createdAt: store.time(),
    ...news,
  });
}

/** Tells the people whom a caption mentions, once others can see the space. */
export function notifyMentioned(store: Store, space: SpaceRow): void {
  if (space.privacy === 'PRIVATE') return;
  const mentions = store.all<{ id: string; userID: string }>(
    `SELECT id, userID FROM mentions WHERE objectID = :id
     AND NOT EXISTS (SELECT 1 FROM notifications WHERE itemID = mentions.id)`,
    { id: space.id },
  );
  for (const { id, userID } of mentions) {
    const news = { topic: 'SPACE_MENTION_CREATED', itemType: 'Mention', itemID: id } as const;
    notify(store, { to: userID, from: space.creatorID, ...news });
  }
}

/** Tells the followers of its creator of a space that has just become public, and whom it remixes. Only once. */
export function notifyPublished(store: Store, space: SpaceRow): void {
  if (!isPublic(space)) return;
  const told = store.get(
    "SELECT 1 FROM notifications WHERE itemID = :id AND topic IN ('SPACE_PUBLISHED', 'SPACE_REMIXED')",
    { id: space.id },
  );
  if (told) return;
  const item = { from: space.creatorID, itemType: 'Space', itemID: space.id } as const;
  const followers = store.all<{ creatorID: string }>(
    'SELECT creatorID FROM subscriptions WHERE objectID = :id',
    { id: space.creatorID },
  );
  for (const { creatorID } of followers) notify(store, { to: creatorID, topic: 'SPACE_PUBLISHED', ...item });
  const parent = store.get<SpaceRow>('SELECT * FROM spaces WHERE id = :id', { id: space.remixParentID });
  if (parent) notify(store, { to: parent.creatorID, topic: 'SPACE_REMIXED', ...item });
}
