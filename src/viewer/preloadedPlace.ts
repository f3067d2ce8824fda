import type { ModelFiles } from '#/renderer/fetchModelFiles';

declare global {
  interface Window {
    /** Set by the page's inline script. `files` resolves to undefined if the download fails. */
    __preloadedPlace?: { url: string; files: Promise<ModelFiles | undefined> };
  }
}

/** Returns the preloaded files of the mesh at `url`, at most once: disposing of a mesh closes its images. */
export function takePreloadedPlace(url: string): Promise<ModelFiles | undefined> | undefined {
  const preloaded = window.__preloadedPlace;
  delete window.__preloadedPlace;
  return preloaded?.url === url ? preloaded.files : undefined;
}
