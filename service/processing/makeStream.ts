import { once } from 'node:events';
import { stat } from 'node:fs/promises';
import { Worker } from 'node:worker_threads';

const BASE_TIMEOUT_MS = 30_000;
const BYTES_PER_MS = 10_000;

/**
 * Remuxes a video to HLS without re-encoding: "<id>.m3u8", and in the folder "<id>" one file that serves as
 * both the segments and the download. A corrupt video can hang the library, so this runs in a worker with a
 * timeout.
 */
export async function makeStream(
  video: string,
  folder: string,
  id: string,
  signal: AbortSignal,
): Promise<void> {
  const { size } = await stat(video);
  const timeout = AbortSignal.timeout(BASE_TIMEOUT_MS + Math.ceil(size / BYTES_PER_MS));
  const worker = new Worker(new URL('./makeStream.worker.mjs', import.meta.url), {
    workerData: { video, folder, id },
    execArgv: [],
  });
  // `once` below handles errors, except those raised while the worker is terminating.
  worker.on('error', () => {});
  try {
    await once(worker, 'exit', { signal: AbortSignal.any([signal, timeout]) });
  } catch (error) {
    await worker.terminate();
    throw error;
  }
}
