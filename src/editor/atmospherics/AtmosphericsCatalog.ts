/*
 * Builds the atmosphere presets once, when the module loads, by giving the specs their image URLs
 * and a horizon colour sampled from their sky gradient. The list is for display and the map made
 * from it is for lookup by key, so both hand out the same objects. A caller that wants to change a
 * colour must therefore clone the vector first.
 */
import { assetUrl } from '#/core/config/assetUrl';
import type { Vector3 } from '#/runtime';
import { AtmosphericSpecs } from './AtmosphericSpecs';
import { findHorizonColor } from './GradientTextureGenerator';

export interface AtmospherePreset {
  key: string;
  name: string;
  thumbnailUrl: string;
  skyTextureUrl: string;
  horizonColor: Vector3;
  groundColor: Vector3;
  fogDensity: number;
}

/** The preset that shows the space's own sky and no ground. */
export const DEFAULT_ATMOSPHERE = 'default';

export const AtmosphericsCatalog: readonly AtmospherePreset[] = AtmosphericSpecs.map(
  ({ key, skyColorPoints, groundColor, fogDensity }) => ({
    key,
    name: key.charAt(0).toUpperCase() + key.slice(1),
    thumbnailUrl: assetUrl(`/atmosphere/${key}_thumb.png`),
    skyTextureUrl: assetUrl(`/atmosphere/${key}.jpg`),
    horizonColor: findHorizonColor(skyColorPoints),
    groundColor,
    fogDensity,
  }),
);

export const AtmosphericsThumbnailUrls = AtmosphericsCatalog.map((preset) => preset.thumbnailUrl);

const presets = new Map(AtmosphericsCatalog.map((preset) => [preset.key, preset]));

/**
 * Lets a caller test a key beforehand, since `AtmospherePresetAtKey` throws on an unknown one.
 */
export function isAtmosphereKey(key: string): boolean {
  return presets.has(key);
}

export function AtmospherePresetAtKey(key: string): AtmospherePreset {
  const preset = presets.get(key);
  if (!preset) throw new Error('Tried to get atmosphere data with non existing key');
  return preset;
}
