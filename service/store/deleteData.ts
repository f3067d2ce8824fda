import { rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { listen } from '../http/listen';

/** Deletes all stored data. Fails first if the port is taken, to protect a running instance. */
export async function deleteData(folder: string, port: number, host: string): Promise<void> {
  const probe = createServer();
  await listen(probe, port, host);
  await new Promise((done) => probe.close(done));
  for (const name of ['plenoro.db', 'plenoro.db-wal', 'plenoro.db-shm', 'objects']) {
    rmSync(join(folder, name), { recursive: true, force: true });
  }
}
