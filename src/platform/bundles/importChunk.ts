const downloads = new Map<string, Promise<void>>();

function download(file: string): Promise<void> {
  // The page itself loads the modules with which it starts.
  if (document.querySelector(`link[rel="modulepreload"][href="/${file}"]`)) return Promise.resolve();
  return new Promise((resolve, reject) => {
    const link = document.createElement('link');
    Object.assign(link, { rel: 'preload', as: 'script', crossOrigin: '', href: `/${file}` });
    link.onload = () => resolve();
    link.onerror = () => {
      downloads.delete(file);
      reject(Object.assign(new Error(`Cannot download ${file}`), { name: 'ChunkLoadError' }));
    };
    document.head.append(link);
  });
}

/** Resolves once the browser holds the file. */
function ensureDownloaded(file: string): Promise<void> {
  const started = downloads.get(file) ?? download(file);
  downloads.set(file, started);
  return started;
}

/**
 * The web build calls this in place of `import()`, with the files that the chunk needs. Browsers never request a module
 * again that failed to download, so the files are downloaded first: the import can then be retried.
 */
export async function importChunk<Module>(
  load: () => Promise<Module>,
  files: string[] = [],
): Promise<Module> {
  await Promise.all(files.map(ensureDownloaded));
  return load();
}
