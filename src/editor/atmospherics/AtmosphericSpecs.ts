/*
 * Defines the atmosphere presets as compact rows, which a helper expands into full specs when the
 * module loads. Rows give all colours in the range 0 to 255; the sky stops keep that range, while
 * the ground colour is scaled down.
 */
import { Vector3 } from 'three';
import type { ColorStop } from './GradientTextureGenerator';

export interface AtmosphericSpec {
  key: string;
  /** From the zenith (0) to the horizon (0.5). */
  skyColorPoints: ColorStop[];
  /** Channels from 0 to 1. */
  groundColor: Vector3;
  /**
   * Is 0.02 unless a preset sets its own; impurity and tyrian use twice that.
   */
  fogDensity: number;
}

type RGB = [r: number, g: number, b: number];

/**
 * Only the ground colour is divided by 255: the ground of dayglow, [233, 247, 236], becomes about
 * (0.91, 0.97, 0.93). Stops are copied in the order given, so rows must list them by rising yPos
 * to keep that order. An empty list, as in default, gives a spec without sky colours.
 */
function spec(key: string, stops: [yPos: number, ...RGB][], ground: RGB, fogDensity = 0.02): AtmosphericSpec {
  return {
    key,
    skyColorPoints: stops.map(([yPos, r, g, b]) => ({ yPos, r, g, b })),
    groundColor: new Vector3(...ground).divideScalar(255),
    fogDensity,
  };
}

/** The atmosphere presets, in the order in which they are offered. */
// biome-ignore format: one preset per row
export const AtmosphericSpecs: readonly AtmosphericSpec[] = [
  spec('default', [], [0, 0, 0]),
  spec('aurora', [[0, 112, 159, 162], [0.2, 182, 217, 220], [0.4, 248, 238, 206], [0.45, 255, 226, 163], [0.5, 252, 185, 119]], [167, 145, 134]),
  spec('dayglow', [[0, 139, 190, 255], [0.4, 182, 224, 244], [0.5, 253, 251, 225]], [233, 247, 236]),
  spec('azure', [[0.25, 92, 158, 241], [0.5, 216, 237, 255]], [227, 244, 255]),
  spec('eventide', [[0, 136, 146, 164], [0.2, 164, 154, 162], [0.4, 218, 162, 158], [0.45, 239, 161, 140], [0.5, 238, 134, 122]], [161, 96, 100]),
  spec('twilight', [[0.3, 4, 4, 30], [0.5, 29, 41, 56]], [5, 20, 25]),
  spec('blanco', [[0.5, 255, 255, 255]], [233, 233, 234]),
  spec('obsidian', [[0.5, 0, 0, 0]], [10, 10, 10]),
  spec('inclement', [[0.05, 31, 43, 43], [0.2, 65, 77, 77], [0.4, 85, 97, 97], [0.45, 144, 162, 162], [0.5, 209, 209, 209]], [101, 111, 111]),
  spec('impurity', [[0.15, 82, 72, 59], [0.35, 127, 101, 59], [0.45, 183, 163, 110], [0.5, 154, 116, 61]], [205, 173, 127], 0.04),
  spec('tyrian', [[0.15, 90, 68, 179], [0.25, 106, 72, 169], [0.35, 152, 84, 193], [0.45, 223, 98, 190], [0.5, 248, 128, 191]], [210, 124, 189], 0.04),
];
