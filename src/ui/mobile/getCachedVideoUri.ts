import { digest } from '#/platform/digest';
import { files } from '#/platform/files';

/** Downloads that run, so that two views of one video share one. */
const running = new Map<string, Promise<string>>();

async function cached(url: string): Promise<string> {
  try {
    const path = `${files.caches}/${await digest.sha256(url)}.mp4`;
    if (!(await files.exists(path))) await download(url, path);
    return await files.url(path);
  } catch {
    // Without room or connection the video may still stream.
    return url;
  }
}

/** Only a whole file gets the name under which it is found again. */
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

/** The address of a copy on the device, made when first asked for, or else the address itself. */
export function getCachedVideoUri(url: string): Promise<string> {
  const held = running.get(url);
  if (held) return held;
  const answer = cached(url).finally(() => running.delete(url));
  running.set(url, answer);
  return answer;
}
