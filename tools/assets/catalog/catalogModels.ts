/*
 * Turns the entries of the model pack into makers, each of which writes a model's glTF, its binary
 * buffer and its thumbnail in one go. The category and the title of an entry lead to its spec,
 * whose geometry is built only when the maker runs.
 */
import { posix } from 'node:path';
import {
  MODEL_PACK,
  MODEL_PACK_PATH,
  type PackedModel,
} from '../../../src/extensions/content/gltf_placer/modelPack';
import type { Assets } from '../Asset';
import { convert } from '../output/encode';
import type { HeadlessRenderer } from '../output/HeadlessRenderer';
import { palettePng } from '../output/palettePng';
import { writeGltf } from '../output/writeGltf';
import { audio } from './audio';
import { comics } from './comics';
import { effects } from './effects';
import { emoji } from './emoji';
import { game } from './game';
import { garden, ground } from './ground';
import { holiday } from './holiday';
import { human } from './human';
import { lucky } from './lucky';
import type { ModelSpec, ModelSpecs } from './ModelSpec';
import { trees } from './trees';
import { wayfind } from './wayfind';

const THUMBNAIL_SIZE = 256;

/**
 * The compiler demands a record for each category of the pack, but titles are checked only when a
 * maker runs.
 */
const SPECS: Record<string, ModelSpecs> = {
  VFX: effects,
  Game: game,
  Lucky: lucky,
  Comics: comics,
  Ground: ground,
  Trees: trees,
  Emoji: emoji,
  Audio: audio,
  Wayfind: wayfind,
  Holiday: holiday,
  Human: human,
  Garden: garden,
} satisfies Record<keyof typeof MODEL_PACK, ModelSpecs>;

/**
 * The size is divided by the entry's scale to cancel it: a spec of 0.7 m with a scale of 2 is
 * written at 0.35 m.
 */
async function files(renderer: HeadlessRenderer, entry: PackedModel, spec: ModelSpec | undefined) {
  if (!spec) throw new Error(`There is no model for "${entry.title}"`);
  const path = MODEL_PACK_PATH + entry.gltfPath;
  const bufferName = `${posix.basename(path, '.gltf')}.bin`;
  // The app multiplies the model by the entry's scale.
  const size = spec.size / (entry.scale ?? 1);
  const gltf = await writeGltf(spec.build(), {
    size,
    bufferName,
    shaded: true,
    clips: entry.animations,
    seconds: spec.seconds,
  });
  // A close-up affects the thumbnail alone and is never written as a model.
  const shown = spec.closeUp ? await writeGltf(spec.closeUp()) : gltf;
  // Rendering at 512 pixels and halving blends neighbouring pixels, which smooths the edges.
  const thumbnail = convert(
    await renderer.model(shown, THUMBNAIL_SIZE * 2, spec.view),
    '-filter Triangle -resize 50%',
  );
  // The thumbnail's path is decoded because it is percent-encoded in the entry, while the file
  // needs the plain name. The buffer goes beside the glTF, which refers to it by its bare name.
  return new Map<string, Buffer | string>([
    [path, gltf.text],
    [posix.join(posix.dirname(path), bufferName), gltf.buffer],
    [MODEL_PACK_PATH + decodeURIComponent(entry.thumbnailPath), palettePng(thumbnail)],
  ]);
}

export const catalogModels: Assets = Object.fromEntries(
  Object.entries(MODEL_PACK).flatMap(([category, entries]) =>
    entries.map((entry) => [
      MODEL_PACK_PATH + entry.gltfPath,
      (renderer: HeadlessRenderer) => files(renderer, entry, SPECS[category]?.[entry.title]),
    ]),
  ),
);
