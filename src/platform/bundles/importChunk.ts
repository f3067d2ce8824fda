import { FinalFailure } from '#/renderer/keepLoading';

const downloads = new Map<string, Promise<void>>();

/** With `needsReload`, only a new page can get the file. */
const downloadError = (needsReload: boolean, cause: unknown) =>
  Object.assign(new (needsReload ? FinalFailure : Error)('Cannot download a chunk', { cause }), {
    name: 'ChunkLoadError',
    needsReload,
  });

/** Whether the page itself loads the file as it starts. */
const isPreloaded = (file = '') => !!document.querySelector(`link[rel$="preload"][href="/${file}"]`);

/** A connection that went silent never fails by itself, and a retry would wait for it again. */
const SILENCE_MS = 10_000;

async function download(file: string): Promise<void> {
  let isGone = false;
  const controller = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const waitForData = () => {
    clearTimeout(timer);
    timer = setTimeout(() => controller.abort(), SILENCE_MS);
  };
  try {
    waitForData();
    const response = await fetch(`/${file}`, { signal: controller.signal });
    // A newer build has replaced it.
    isGone = response.status === 404;
    if (!response.ok) throw new Error(`Status ${response.status}`);
    // The browser caches only a complete response.
    const reader = response.body?.getReader();
    while (reader && !(await reader.read()).done) waitForData();
  } catch (cause) {
    downloads.delete(file);
    throw downloadError(isGone, cause);
  } finally {
    clearTimeout(timer);
  }
}

/** Resolves once the browser has cached the file. */
function ensureDownloaded(file: string): Promise<void> {
  const started = downloads.get(file) ?? download(file);
  downloads.set(file, started);
  return started;
}

/**
 * The web build calls this in place of `import()`, with the chunk's file and those that it needs. Browsers never request
 * a module again that failed to download, nor a script that failed to preload, so the files are fetched first: the
 * import can then be retried.
 */
export async function importChunk<Module>(
  load: () => Promise<Module>,
  files: string[] = [],
): Promise<Module> {
  await Promise.all(files.filter((file) => !isPreloaded(file)).map(ensureDownloaded));
  try {
    return await load();
  } catch (error) {
    // A failed download is a TypeError.
    throw error instanceof TypeError && isPreloaded(files[0]) ? downloadError(true, error) : error;
  }
}
