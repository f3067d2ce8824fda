import { type IDBPDatabase, openDB, unwrap } from 'idb';

/**
 * Returns a function that opens a database on first use, and again after the browser has closed the connection. Safari
 * does that to tabs in the background, and does not report it reliably.
 */
export function lazyDatabase(name: string, stores: string[]): () => Promise<IDBPDatabase> {
  let opened: Promise<IDBPDatabase> | undefined;

  const open = () => {
    const opening = openDB(name, 1, {
      upgrade(db) {
        for (const store of stores) db.createObjectStore(store);
      },
    });
    opened = opening;
    // The next call tries again.
    opening.catch(() => {
      opened = undefined;
    });
    return opening;
  };

  return async () => {
    const db = await (opened ?? open());
    try {
      // Throws on a closed connection.
      unwrap(db).transaction(stores);
      return db;
    } catch {
      return open();
    }
  };
}
