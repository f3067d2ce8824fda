/*
 * Finds the sample places on disk and tells which files each one offers. `places` is read once,
 * while the module loads, so a folder added later appears after a restart. `attachmentsOf` looks
 * at the disk on each call and leaves out names whose file does not exist.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { PlaceInfo } from './types';

/** Everything that is served under "/places/". */
export const placesFolder = fileURLToPath(new URL('./files', import.meta.url));

/** The bundled sample places: every folder with a `place.json`. */
export const places: PlaceInfo[] = (existsSync(placesFolder) ? readdirSync(placesFolder) : [])
  .map((name) => `${placesFolder}/${name}/place.json`)
  .filter((file) => existsSync(file))
  .map((file) => JSON.parse(readFileSync(file, 'utf8')) as PlaceInfo);

/**
 * The captured number carries over: `lod-gltf-comp-bin-2` becomes `lod-2.bin`.
 */
const NAMES: Array<[attachment: RegExp, file: string]> = [
  [/^lod-gltf-comp-(\d)$/, 'lod-$1.gltf'],
  [/^lod-gltf-comp-bin-(\d)$/, 'lod-$1.bin'],
  [/^texture-jpg-(\d+)$/, 'texture-$1.jpg'],
];

const ATTACHMENTS = [
  ...[0, 1, 2].flatMap((level) => [`lod-gltf-comp-${level}`, `lod-gltf-comp-bin-${level}`]),
  ...[8192, 4096, 2048, 1024, 512].map((size) => `texture-jpg-${size}`),
];

/** A place's file names, by attachment name. */
export function attachmentsOf(place: PlaceInfo): Record<string, string> {
  const files: Record<string, string> = {};
  const add = (name: string, file: string) => {
    if (existsSync(`${placesFolder}/${place.name}/${file}`)) files[name] = file;
  };
  for (const name of ATTACHMENTS) {
    for (const [pattern, file] of NAMES) if (pattern.test(name)) add(name, name.replace(pattern, file));
  }
  // These names follow no pattern, so their files are given directly; both point cloud names share
  // one file.
  add('mesh-texture', 'texture-2048.jpg');
  add('low-poly-mesh', 'collision.ply');
  add('sparse-ply', 'points.ply');
  add('dense-ply', 'points.ply');
  return files;
}
