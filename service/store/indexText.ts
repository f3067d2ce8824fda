import { randomUUID } from 'node:crypto';
import type { Store } from './Store';

/** Matches the words that the app shows as mentions and hashtags. */
const MENTION = /@([a-z0-9-_]+)/gi;
const HASHTAG = /#([a-z0-9-_]+)/gi;

/** Indexes the mentions in a caption or comment, and the hashtags in a caption. */
export function indexText(
  store: Store,
  objectType: 'Space' | 'Comment',
  objectID: string,
  text: string,
): void {
  const mentioned = new Map<string, number>();
  for (const match of text.matchAll(MENTION)) {
    const user = store.get<{ id: string }>('SELECT id FROM users WHERE username = :name', {
      name: match[1] ?? '',
    });
    if (user && !mentioned.has(user.id)) mentioned.set(user.id, match.index);
  }
  const before = new Set(
    store
      .all<{ userID: string }>('SELECT userID FROM mentions WHERE objectID = :objectID', { objectID })
      .map(({ userID }) => userID),
  );
  for (const userID of before) {
    if (mentioned.has(userID)) continue;
    store.run('DELETE FROM mentions WHERE objectID = :objectID AND userID = :userID', { objectID, userID });
  }
  for (const [userID, position] of mentioned) {
    if (before.has(userID)) continue;
    store.insert('mentions', {
      id: randomUUID(),
      objectType,
      objectID,
      userID,
      field: objectType === 'Space' ? 'caption' : 'text',
      position,
    });
  }
  if (objectType === 'Space') {
    store.run('DELETE FROM spaceTags WHERE spaceID = :objectID', { objectID });
    for (const [, tag = ''] of text.matchAll(HASHTAG)) {
      store.run(
        'INSERT OR IGNORE INTO spaceTags SELECT id, :tag, createdAt FROM spaces WHERE id = :objectID',
        { objectID, tag },
      );
    }
  }
}
