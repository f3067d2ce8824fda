import { once } from 'node:events';
import { stat } from 'node:fs/promises';
import { Worker } from 'node:worker_threads';
import { limitConcurrency } from '../limitConcurrency';

const BYTES_PER_MS = 10_000;
/** Each may take its whole memory limit. */
const MAX_WORKERS = 3;

/** The uploaded files themselves are at fault, so another attempt would fail, too. */
export class UnusableCapture extends Error {}

export class TimedOut extends Error {}

async function remux(
  video: string,
  folder: string,
  id: string,
  signal: AbortSignal,
  baseTimeout: number,
  /** A file of 2 KB can claim a billion frames. An hour at 60 frames per second needs less than 200 MB. */
  maxOldGenerationSizeMb = 512,
): Promise<void> {
  const { size } = await stat(video);
  const timeout = AbortSignal.timeout(baseTimeout + Math.ceil(size / BYTES_PER_MS));
  const worker = new Worker(new URL('./makeStream.worker.mjs', import.meta.url), {
    workerData: { video, folder, id },
    execArgv: [],
    resourceLimits: { maxOldGenerationSizeMb },
  });
  // `once` below handles errors, except those raised while the worker is terminating.
  worker.on('error', () => {});
  try {
    const [exitCode] = await once(worker, 'exit', { signal: AbortSignal.any([signal, timeout]) });
    if (exitCode !== 0) throw new Error(`The worker exited with code ${exitCode}.`);
  } catch (error) {
    await worker.terminate();
    const { code, message } = error as NodeJS.ErrnoException;
    if (code === 'UNREADABLE' || code === 'ERR_WORKER_OUT_OF_MEMORY') throw new UnusableCapture(message);
    if (timeout.aborted && !signal.aborted) throw new TimedOut('Remuxing the video took too long.');
    throw error;
  }
}

/**
 * Remuxes a video to HLS without re-encoding: "<id>.m3u8", and in the folder "<id>" one file that serves as
 * both the segments and the download. A corrupt video can hang the library, so this runs in a worker with a
 * timeout, which grows with the video's size, and a memory limit.
 */
export const makeStream = limitConcurrency(MAX_WORKERS, remux);
