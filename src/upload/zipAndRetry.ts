import { zip } from '#/platform/zip';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Upload');

const LIMIT_MS = 60_000;
const ATTEMPTS = 3;

/** Packs a file, and tries again when that fails or takes too long. */
export async function zipAndRetry(
  sourcePath: string,
  archivePath: string,
  attempt = 1,
): Promise<{ zipArchivePath: string; nAttempts: number }> {
  log.info(`Zip attempt number ${attempt}`);
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), LIMIT_MS);
  try {
    // An attempt that is given up ends before the next one writes the same archive.
    return { zipArchivePath: await zip.zip(sourcePath, archivePath, limit.signal), nAttempts: attempt };
  } catch (error) {
    if (attempt < ATTEMPTS) return zipAndRetry(sourcePath, archivePath, attempt + 1);
    throw limit.signal.aborted ? new Error('Zipping file timeout') : error;
  } finally {
    clearTimeout(timer);
  }
}
