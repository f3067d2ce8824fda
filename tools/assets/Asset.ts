import type { Item } from './kit/motion';
import type { HeadlessRenderer } from './output/HeadlessRenderer';
import { type GltfOptions, writeGltf } from './output/writeGltf';

/** Returns the content of a file, or of several files by their paths. */
export type Maker = (
  renderer: HeadlessRenderer,
) => Promise<Buffer | string | Map<string, Buffer | string>> | Buffer;

/** Makers by the path of their file, relative to `service/static`. */
export type Assets = Record<string, Maker>;

/** A self-contained glTF file. */
export const modelFile = (build: () => Item, options?: GltfOptions) => async () =>
  (await writeGltf(build(), options)).text;

export const svgFile =
  (width: number, height: number, content: string, viewBox?: string): Maker =>
  (renderer) =>
    renderer.svg(width, height, content, viewBox);
