import { assetUrl } from '#/core/config/assetUrl';
import type { FrameInfo } from '#/ui/mobile/frameStyles';

export interface FrameData extends FrameInfo {
  /** URL of the frame's glTF model. */
  gltf: string;
}

/** @public */
export const defaultFrameType = 'WOODEN_ROUNDED';

export const AssetURLs = { defaultThumbnail: assetUrl('v2/frames/transparency.png') };

/** The picture frames by type. @public */
export const frameInfos = new Map<string, FrameData>();

export function addFrameData(
  type: string,
  gltf: string,
  preview: string,
  aspectRatio: number,
  borderRadius: number,
  contentWidth: number,
): void {
  if (borderRadius > 0.5) throw new Error('borderRadius cannot be greater than 0.5');
  if (contentWidth > 1) throw new Error('contentWidth cannot be greater than 1');
  frameInfos.set(type, { type, gltf, preview, aspectRatio, borderRadius, contentWidth });
}

for (const [type, folder, model, aspectRatio, borderRadius, contentWidth] of [
  ['WOODEN_ROUNDED', 'woodRounded', 'Rounded_Wood', 1.65, 0.1, 0.9],
  ['CERAMIC_SCALLOPED', 'ceramicScalloped', 'Scalloped_Ceramic', 1.57, 0.15, 0.88],
  ['RETRO_CAPSULE', 'retroCapsule', 'Capsule_Retro', 1.65, 0.5, 0.92],
  ['RETRO_MOVIE', 'retroMovie', 'Square_Retro', 1.62, 0.1, 0.86],
  ['RETRO_ROUNDED', 'retroRounded', 'Rounded_Retro', 1.6, 0.1, 0.9],
] as const) {
  const base = assetUrl(`v2/frames/${folder}`);
  addFrameData(
    type,
    `${base}/obj_Frame_${model}.gltf`,
    `${base}.png`,
    aspectRatio,
    borderRadius,
    contentWidth,
  );
}

/** Returns the frame of a type, or the default frame for an unknown type. */
export const getFrameInfo = (type: string): FrameData =>
  (frameInfos.get(type) ?? frameInfos.get(defaultFrameType)) as FrameData;
