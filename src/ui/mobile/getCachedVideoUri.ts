import { digest } from '#/platform/digest';
import { files } from '#/platform/files';

/** In-flight downloads, shared between views of the same video. */
const inFlight = new Map<string, Promise<string>>();

async function ensureCached(url: string): Promise<string> {
  try {
    const path = `${files.caches}/${await digest.sha256(url)}.mp4`;
    if (!(await files.exists(path))) await download(url, path);
    return await files.url(path);
  } catch {
    // If caching fails (no disk space or connection), fall back to streaming.
    return url;
  }
}

/** Only a complete download is moved to its cache path. */
async function download(url: string, path: string): Promise<void> {
  const partial = `${path}.part`;
  try {
    await files.download(url, partial);
    await files.move(partial, path);
  } catch (error) {
    await files.remove(partial).catch(() => {});
    throw error;
  }
}

/** Resolves to the URI of a local copy, downloaded on first use. Falls back to the remote URL. */
export function getCachedVideoUri(url: string): Promise<string> {
  const pending = inFlight.get(url);
  if (pending) return pending;
  const promise = ensureCached(url).finally(() => inFlight.delete(url));
  inFlight.set(url, promise);
  return promise;
}
