import { rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { listen } from '../http/listen';

/** Removes all that the service has kept. One that is still at work holds the port, and so keeps its data. */
export async function emptyData(folder: string, port: number, host: string): Promise<void> {
  const probe = createServer();
  await listen(probe, port, host);
  await new Promise((done) => probe.close(done));
  for (const name of ['plenoro.db', 'plenoro.db-wal', 'plenoro.db-shm', 'objects']) {
    rmSync(join(folder, name), { recursive: true, force: true });
  }
}
