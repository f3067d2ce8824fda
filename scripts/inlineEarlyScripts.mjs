import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { buildSync } from 'esbuild';
import { root } from './ensureInstalled.mjs';
import { SCRIPTS } from './splitCommonChunk.mjs';

/** The lazy modules that the viewer needs for its first frame. Metro names a chunk after its module. */
const FIRST_FRAME_MODULES = ['runViewer', 'SpaceSession'];

/**
 * Inlines the scripts that run before the bundles into index.html. `sharedChunks` lists the shared chunks of each lazy
 * chunk; `settings` are the build's public environment variables.
 */
export function inlineEarlyScripts(output, sharedChunks, settings) {
  const names = readdirSync(join(output, SCRIPTS));
  const chunks = FIRST_FRAME_MODULES.flatMap((module) => {
    const name = names.find((file) => file.startsWith(`${module}-`) && file.endsWith('.js'));
    if (!name) throw new Error(`The build has no chunk for ${module}`);
    return [`${SCRIPTS}/${name}`, ...(sharedChunks[`${SCRIPTS}/${name}`] ?? [])];
  });
  const bundle = (entry, constants = {}) =>
    buildSync({
      entryPoints: [join(root, entry)],
      resolveExtensions: ['.web.ts', '.ts', '.js'],
      define: { 'process.env': JSON.stringify(settings), ...constants },
      // Never loaded: a trailer starts early only where HLS is native.
      external: ['hls.js'],
      bundle: true,
      minify: true,
      write: false,
    }).outputFiles[0].text;
  const scripts = [
    bundle('src/feeds/screens/startTrailer.ts'),
    bundle('src/viewer/preload.ts', { VIEWER_CHUNKS: JSON.stringify([...new Set(chunks)]) }),
  ];
  const page = join(output, 'index.html');
  const html = readFileSync(page, 'utf8');
  writeFileSync(
    page,
    html.replace('</body>', (end) => scripts.map((script) => `<script>${script}</script>`).join('') + end),
  );
}
