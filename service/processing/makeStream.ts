import { once } from 'node:events';
import { rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';

const SHORTEST_MS = 30_000;
const BYTES_A_MS = 10_000;

/**
 * Packs a video anew for streaming, without changing its pictures: "<id>.m3u8" and, in the folder "<id>", a file
 * that is both all of its segments and the download. A broken video can keep the library busy for ever, so the work
 * has a thread and a time limit of its own.
 */
export async function makeStream(
  video: string,
  folder: string,
  id: string,
  stopped: AbortSignal,
): Promise<void> {
  const { size } = await stat(video);
  const tooLong = AbortSignal.timeout(SHORTEST_MS + Math.ceil(size / BYTES_A_MS));
  const worker = new Worker(new URL('./makeStream.worker.mjs', import.meta.url), {
    workerData: { video, folder, id },
    execArgv: [],
  });
  // `once` below hears of errors, but not of one that comes while the thread is being ended.
  worker.on('error', () => {});
  try {
    await once(worker, 'exit', { signal: AbortSignal.any([stopped, tooLong]) });
  } catch (error) {
    await worker.terminate();
    await rm(join(folder, id), { recursive: true, force: true });
    throw error;
  }
}
