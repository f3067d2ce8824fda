import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'libsql';

/**
 * Locks a data folder and returns the function that unlocks it, or undefined if another process has locked it. The
 * system releases the lock of a process that ends, however it ends.
 */
export function lockFolder(folder) {
  let lock;
  try {
    mkdirSync(folder, { recursive: true });
    lock = new Database(join(folder, 'lock.db'), { timeout: 0 });
    // The write, which is never committed, fails in a folder of another user.
    lock.exec('BEGIN EXCLUSIVE; PRAGMA user_version = 1');
  } catch (error) {
    lock?.close();
    if (error.code === 'SQLITE_BUSY') return undefined;
    throw new Error(`Cannot write to ${folder} (${error.message}). Set another DATA_FOLDER.`);
  }
  return () => lock.close();
}
