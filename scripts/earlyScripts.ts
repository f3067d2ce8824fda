import { fileURLToPath } from 'node:url';
import { buildSync } from 'esbuild';
import type { Plugin, Rolldown } from 'vite';
import { APP, VIEWER } from './webChunks.ts';

/** The chunks that screens share are prefetched this long after the page opens, so as not to compete with the first trailer. */
const PREFETCH_DELAY_MS = 5000;

/** Bundles a script that runs in the page before the chunks. */
const bundle = (entry: string, constants: Record<string, unknown>) =>
  buildSync({
    entryPoints: [fileURLToPath(new URL(`../src/${entry}`, import.meta.url))],
    resolveExtensions: ['.web.ts', '.ts', '.js'],
    define: Object.fromEntries(
      Object.entries(constants).map(([name, value]) => [name, JSON.stringify(value)]),
    ),
    // Never loaded: a trailer starts early only where HLS is native.
    external: ['hls.js'],
    bundle: true,
    minify: true,
    write: false,
  }).outputFiles[0]?.text;

/** Returns the URLs of the chunks with these modules, and of all that those import. */
function filesOf(modules: string[], chunks: Rolldown.OutputChunk[]): string[] {
  const found = new Set<Rolldown.OutputChunk>();
  for (const module of modules) {
    const chunk = chunks.find(({ facadeModuleId }) => facadeModuleId === module);
    if (!chunk) throw new Error(`The build has no chunk for ${module}`);
    found.add(chunk);
  }
  for (const { imports } of found) {
    for (const chunk of chunks) if (imports.includes(chunk.fileName)) found.add(chunk);
  }
  return [...found].map(({ fileName }) => `/${fileName}`);
}

/** Inlines the scripts that run before the chunks into index.html. `settings` are the build's public ones. */
export const earlyScripts = (settings: Record<string, string>): Plugin => ({
  name: 'early-scripts',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(_, { bundle: output = {} }) {
      const chunks = Object.values(output).filter((file) => file.type === 'chunk');
      const shared = chunks.filter((chunk) => !chunk.isEntry && !chunk.isDynamicEntry);
      const sharedFiles = JSON.stringify(shared.map(({ fileName }) => `/${fileName}`));
      const constants = { 'process.env': settings };
      const prefetch = `for (const href of ${sharedFiles}) document.head.append(Object.assign(document.createElement('link'), { rel: 'prefetch', as: 'script', crossOrigin: '', href }))`;
      const scripts = [
        bundle('feeds/screens/startTrailer.ts', { ...constants, APP_CHUNKS: filesOf(APP, chunks) }),
        bundle('viewer/preload.ts', { ...constants, VIEWER_CHUNKS: filesOf(VIEWER, chunks) }),
        `setTimeout(() => { ${prefetch} }, ${PREFETCH_DELAY_MS})`,
      ];
      return scripts.map((children) => ({ tag: 'script', children, injectTo: 'body' }));
    },
  },
});
