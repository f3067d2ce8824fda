import { rmSync } from 'node:fs';
import { join } from 'node:path';

/** Deletes all data in a folder that this process has locked. */
export function deleteData(folder: string): void {
  for (const name of ['plenoro.db', 'plenoro.db-wal', 'plenoro.db-shm', 'objects']) {
    rmSync(join(folder, name), { recursive: true, force: true });
  }
}
