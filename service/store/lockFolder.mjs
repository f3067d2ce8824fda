import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import Database from 'libsql';

/**
 * Locks a data folder and returns the function that unlocks it, or undefined if another process has locked it. The
 * system releases the lock of a process that ends, however it ends.
 */
export function lockFolder(folder) {
  mkdirSync(folder, { recursive: true });
  const lock = new Database(join(folder, 'lock.db'), { timeout: 0 });
  try {
    lock.exec('BEGIN EXCLUSIVE');
    return () => lock.close();
  } catch (error) {
    lock.close();
    if (error.code !== 'SQLITE_BUSY') throw error;
    return undefined;
  }
}
