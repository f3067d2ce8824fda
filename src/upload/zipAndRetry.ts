import { zip } from '#/platform/zip';
import { ChannelLogger } from '#/runtime/logging/log';
import { withWatchdog } from './withWatchdog';

const log = new ChannelLogger('Upload');

const MAX_ATTEMPTS = 3;

/** Zips a file, and retries when that fails or times out. */
export async function zipAndRetry(
  sourcePath: string,
  archivePath: string,
  signal?: AbortSignal,
): Promise<{ zipArchivePath: string; nAttempts: number }> {
  for (let nAttempts = 1; ; nAttempts++) {
    log.info(`Zip attempt number ${nAttempts}`);
    try {
      const zipArchivePath = await withWatchdog('Zipping file timeout', signal, (attemptSignal) =>
        zip.zip(sourcePath, archivePath, attemptSignal),
      );
      return { zipArchivePath, nAttempts };
    } catch (error) {
      if (nAttempts === MAX_ATTEMPTS || signal?.aborted) throw error;
    }
  }
}
