import type { ModelFiles } from '#/renderer/fetchModelFiles';

declare global {
  interface Window {
    /** Set by the page's inline script. Resolves to undefined if the download fails. */
    __preloadedPlace?: Promise<ModelFiles | undefined>;
  }
}

/** Resolves to the preloaded files of the mesh at `url`, at most once: disposing of a mesh closes its images. */
export async function takePreloadedPlace(url: string): Promise<ModelFiles | undefined> {
  const preloaded = window.__preloadedPlace;
  delete window.__preloadedPlace;
  const files = await preloaded;
  return files?.url === url ? files : undefined;
}
