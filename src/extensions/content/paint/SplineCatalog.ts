import { assetUrl } from '#/core/config/assetUrl';
import type { Vector3 } from '#/runtime';
import { type ColorUniforms, hermiteColorUniforms as sets } from './hermiteUniforms';

/** A paint colour. The whole entry is sent to the room when a stroke starts. */
export interface SplineCatalogEntry {
  title: string;
  payload: { uniforms: ColorUniforms };
  previewUrl: string;
  previewStyle: { width: number; height: number };
}

const entry = (title: string, uniforms: ColorUniforms, previewName = title): SplineCatalogEntry => ({
  title,
  payload: { uniforms },
  previewUrl: assetUrl(`v2/graffiti/tubeColors/tubeColor${previewName}.png`),
  previewStyle: { width: 50, height: 50 },
});

/** The paint colours in picker order. */
export const SplineCatalog = [
  entry('Lavender', sets.lavender),
  entry('Ocean', sets.ocean),
  entry('Grass', sets.grass),
  entry('Mint', sets.mint),
  entry('Lemon', sets.lemon),
  entry('Peach', sets.peach),
  entry('Rose', sets.redRose),
  entry('Violet', sets.violet, 'UltraViolet'),
  entry('Wood', sets.darkWood),
  entry('Gothic', sets.gothic),
  entry('Grey', sets.grey),
  entry('Cloud', sets.cloud),
] as const;

const LIGHT_COLOR_THRESHOLD = 0.65;

function cssColor({ x, y, z }: Vector3): string {
  const rgb = [x, y, z].reduce((sum, channel) => sum * 256 + Math.floor(255 * channel), 0);
  return `#${rgb.toString(16).padStart(6, '0')}`;
}

/** An entry's CSS colour, and a background on which that colour is legible. */
export function swatchOf({ payload }: SplineCatalogEntry): { color: string; backgroundColor: string } {
  const { primaryColor } = payload.uniforms;
  const isLight = primaryColor.manhattanLength() / 3 > LIGHT_COLOR_THRESHOLD;
  return { color: cssColor(primaryColor), backgroundColor: isLight ? '#3f3f3f' : '#ffffff' };
}
