import type { Store } from './Store';
import { IS_PUBLIC } from './spaces';

const KEPT_VERSIONS = 20;
const VERSION_LIFE_MS = 10 * 60_000;

export const latestVersion = (store: Store): number =>
  store.get<{ version: number | null }>('SELECT max(version) AS version FROM feedVersions')?.version ?? 0;

/** The asked version as long as it is kept, else the newest. */
export function resolveVersion(store: Store, asked: string | null | undefined): number {
  const version = Number(asked) || 0;
  const isKept = store.get('SELECT 1 FROM feedVersions WHERE version = :version LIMIT 1', { version });
  return isKept ? version : latestVersion(store);
}

/**
 * Puts the popular spaces into a new order when the last one is old and no longer true; `now` does not wait for
 * that. Older orders stay for those who are still reading them.
 */
export function curate(store: Store, { now = false } = {}): void {
  const age = store.now() - Number(store.setting('feedCuratedAt', () => '0'));
  if (!now && age < VERSION_LIFE_MS && latestVersion(store) > 0) return;
  store.transaction(() => {
    store.run("UPDATE settings SET value = :time WHERE name = 'feedCuratedAt'", {
      time: String(store.now()),
    });
    const version = latestVersion(store);
    const ranked = store.all<{ id: string }>(
      `SELECT s.id FROM spaces s WHERE ${IS_PUBLIC} ORDER BY
        (SELECT count(*) FROM likes WHERE objectID = s.id) * 3 +
        (SELECT count(*) FROM comments WHERE spaceID = s.id) * 2 + s.exploreCount DESC, s.createdAt DESC`,
    );
    const current = store.all<{ spaceID: string }>(
      'SELECT spaceID FROM feedVersions WHERE version = :version ORDER BY position',
      { version },
    );
    const isSame =
      ranked.length === current.length && ranked.every(({ id }, i) => id === current[i]?.spaceID);
    if (isSame && !now) return;
    for (const [position, { id }] of ranked.entries()) {
      store.run('INSERT INTO feedVersions VALUES (:version, :position, :id)', {
        version: version + 1,
        position,
        id,
      });
    }
    store.run('DELETE FROM feedVersions WHERE version <= :old', { old: version + 1 - KEPT_VERSIONS });
  });
}
