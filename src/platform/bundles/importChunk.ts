const downloads = new Map<string, Promise<void>>();

async function download(file: string): Promise<void> {
  // The page itself loads the modules with which it starts.
  if (document.querySelector(`link[rel$="preload"][href="/${file}"]`)) return;
  let isGone = false;
  try {
    const response = await fetch(`/${file}`);
    isGone = response.status === 404;
    if (!response.ok) throw new Error(`Status ${response.status}`);
    // The browser caches only a complete response.
    await response.arrayBuffer();
  } catch (cause) {
    downloads.delete(file);
    const error = new Error(`Cannot download ${file}`, { cause });
    throw Object.assign(error, { name: 'ChunkLoadError', isGone });
  }
}

/** Resolves once the browser has cached the file. */
function ensureDownloaded(file: string): Promise<void> {
  const started = downloads.get(file) ?? download(file);
  downloads.set(file, started);
  return started;
}

/**
 * The web build calls this in place of `import()`, with the files that the chunk needs. Browsers never request a module
 * again that failed to download, nor a script that failed to preload, so the files are fetched first: the import can
 * then be retried.
 */
export async function importChunk<Module>(
  load: () => Promise<Module>,
  files: string[] = [],
): Promise<Module> {
  await Promise.all(files.map(ensureDownloaded));
  return load();
}
