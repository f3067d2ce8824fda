/** The global through which the app passes a map's attachments to the viewer page. */
export const EXPLORE_ATTACHMENTS_GLOBAL = '__exploreAttachments__';

/** The levels of detail of a mesh, finest first. */
export const LEVELS = [0, 1, 2];

/** The name of a mesh or buffer attachment without its level digit. */
export function levelPrefix(kind: 'mesh' | 'buffer', areReUVed = false): string {
  return `${areReUVed ? 'reuved-' : ''}lod-gltf-comp-${kind === 'buffer' ? 'bin-' : ''}`;
}

/** The texture attachment names for those of `sizes` that do not exceed `maxSize`, in the same order. */
export function textureNames(
  sizes: readonly number[],
  areReUVed = false,
  areCompressed = false,
  maxSize = Number.POSITIVE_INFINITY,
): string[] {
  const plain = areCompressed ? 'compressed-texture-jpg-' : 'texture-jpg-';
  const prefix = areReUVed ? 'texture-reuved-jpg-' : plain;
  return sizes.filter((size) => size <= maxSize).map((size) => prefix + size);
}
