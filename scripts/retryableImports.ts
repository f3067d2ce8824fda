import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

const IMPORT_CHUNK = fileURLToPath(new URL('../src/platform/bundles/importChunk.ts', import.meta.url));

/** Replaces the function that Vite wraps around `import()`, so that an import can be retried after a failed download. */
export const retryableImports = (): Plugin => ({
  name: 'retryable-imports',
  apply: 'build',
  enforce: 'pre',
  config: () => ({
    build: {
      modulePreload: {
        polyfill: false,
        // With the chunk itself, which Vite omits if it imports nothing.
        resolveDependencies: (file, imports) => [...new Set([file, ...imports])],
      },
    },
  }),
  load: (id) =>
    id === '\0vite/preload-helper.js'
      ? `import { importChunk } from ${JSON.stringify(IMPORT_CHUNK)};
         export { importChunk as __vitePreload };
         export const __vitePreloadThunk = (load, files) => importChunk(load, files).then((thunk) => thunk?.());`
      : undefined,
});
