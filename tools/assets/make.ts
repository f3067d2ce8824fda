/*
 * Merges the asset tables into one map from output path to generator, selects entries by the
 * arguments and runs them one after another with a shared renderer. A failing asset is logged and
 * sets the exit code, but the others still run. The contact sheet comes last because it needs the
 * list of written files, and the renderer is closed even if the sheet fails.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import type { Assets } from './Asset';
import { catalogModels } from './catalog/catalogModels';
import { atmospheres } from './images/atmospheres';
import { basketballImages } from './images/basketball';
import { captureTip } from './images/captureTip';
import { icons } from './images/icons';
import { textures } from './images/textures';
import { tutorials } from './images/tutorials';
import { editorModels } from './models/editor';
import { gameModels } from './models/games';
import { contactSheet } from './output/contactSheet';
import { HeadlessRenderer } from './output/HeadlessRenderer';
import { sounds } from './sounds';

/**
 * Builds the files of `service/static`: `npx tsx tools/assets/make.ts [PART OF A PATH…] [--sheet FILE.png]`.
 * Without a path it builds all. `--sheet` also writes a contact sheet of what was built. Needs ImageMagick and ffmpeg.
 */
const { values, positionals } = parseArgs({ allowPositionals: true, options: { sheet: { type: 'string' } } });
const STATIC = fileURLToPath(new URL('../../service/static/', import.meta.url));
/**
 * If two tables share a path, the later one wins.
 */
const ASSETS: Assets = {
  ...icons,
  ...atmospheres,
  ...textures,
  ...basketballImages,
  ...tutorials,
  ...captureTip,
  ...sounds,
  ...editorModels,
  ...gameModels,
  ...catalogModels,
};

const selected = Object.entries(ASSETS).filter(
  ([path]) => !positionals.length || positionals.some((part) => path.includes(part)),
);
if (!selected.length) throw new Error(`No asset path contains ${positionals.join(' or ')}`);

const renderer = new HeadlessRenderer();
const written: string[] = [];
for (const [path, make] of selected) {
  try {
    const result = await make(renderer);
    let bytes = 0;
    // A generator may return a `Map` of several files, whose names then replace the path of the
    // entry; any other result is written under that path.
    for (const [name, content] of result instanceof Map ? result : [[path, result] as const]) {
      const file = join(STATIC, name);
      mkdirSync(dirname(file), { recursive: true });
      writeFileSync(file, content);
      written.push(file);
      bytes += content.length;
    }
    console.log(`${path}: ${Math.ceil(bytes / 1024)} KB`);
  } catch (error) {
    console.error(`${path} failed:`, error);
    // Setting the code instead of exiting lets the loop and the closing of the renderer finish.
    process.exitCode = 1;
  }
}
try {
  if (values.sheet) writeFileSync(values.sheet, await contactSheet(renderer, written));
} finally {
  await renderer.close();
}
