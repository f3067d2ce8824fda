import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { buildSync } from 'esbuild';
import { root } from './ensureInstalled.mjs';
import { SCRIPTS } from './splitCommonChunk.mjs';

/** The lazy modules that the viewer needs for its first frame. Metro names a chunk after its module. */
const FIRST_FRAME_MODULES = ['runViewer', 'SpaceSession'];

/**
 * Inlines `src/viewer/preload.ts` into index.html. `sharedChunks` lists the shared chunks of each lazy chunk;
 * `settings` are the build's public environment variables.
 */
export function inlineViewerPreload(output, sharedChunks, settings) {
  const names = readdirSync(join(output, SCRIPTS));
  const chunks = FIRST_FRAME_MODULES.flatMap((module) => {
    const name = names.find((file) => file.startsWith(`${module}-`) && file.endsWith('.js'));
    if (!name) throw new Error(`The build has no chunk for ${module}`);
    return [`${SCRIPTS}/${name}`, ...(sharedChunks[`${SCRIPTS}/${name}`] ?? [])];
  });
  const { outputFiles } = buildSync({
    entryPoints: [join(root, 'src/viewer/preload.ts')],
    resolveExtensions: ['.web.ts', '.ts'],
    define: {
      'process.env': JSON.stringify(settings),
      VIEWER_CHUNKS: JSON.stringify([...new Set(chunks)]),
    },
    bundle: true,
    minify: true,
    write: false,
  });
  const page = join(output, 'index.html');
  const html = readFileSync(page, 'utf8');
  writeFileSync(
    page,
    html.replace('</body>', (end) => `<script>${outputFiles[0].text}</script>${end}`),
  );
}
