/*
 * Turns colour stops into the RGBA bytes of a vertical gradient, which become either a three.js
 * texture or a single sampled colour. Both uses go through `createImageBuffer`, so a sampled
 * colour agrees with the rows of a texture of the same height. Positions run from 0 to 1 and
 * channels from 0 to 255, until sampling scales the result to the range 0 to 1.
 */
import { DataTexture, LinearFilter, MathUtils, RGBAFormat, UnsignedByteType, Vector3 } from 'three';

export interface ColorStop {
  /** From 0 (the first row) to 1. */
  yPos: number;
  /** Channels from 0 to 255. */
  r: number;
  g: number;
  b: number;
}

const { clamp } = MathUtils;
const BLACK: ColorStop = { yPos: 0, r: 0, g: 0, b: 0 };
const CHANNELS = ['r', 'g', 'b'] as const;

function clampAndSort(stops: readonly ColorStop[]): ColorStop[] {
  return stops
    .map(({ yPos, r, g, b }) => ({
      yPos: clamp(yPos, 0, 1),
      r: clamp(r, 0, 255),
      g: clamp(g, 0, 255),
      b: clamp(b, 0, 255),
    }))
    .sort((a, b) => a.yPos - b.yPos);
}

/** Returns the RGBA bytes of a vertical gradient. */
function createImageBuffer(
  inputStops: readonly ColorStop[],
  inputWidth: number,
  inputHeight: number,
): Uint8Array {
  const width = Math.max(1, inputWidth);
  const height = Math.max(1, inputHeight);
  const stops = inputStops.length > 1 ? clampAndSort(inputStops) : inputStops;
  // Filling with 255 makes the pixels opaque, since the loop below writes only three of the four
  // bytes.
  const buffer = new Uint8Array(width * height * 4).fill(255);
  let upperIndex = 0;
  for (let row = 0; row < height; row++) {
    const t = height === 1 ? 0 : row / (height - 1);
    // `upperIndex` is the stop that ends the current segment. Past the last stop it has no entry,
    // and the fallback of 1 stops it from advancing, as `t` does not exceed 1.
    if (t > (stops[upperIndex]?.yPos ?? 1)) upperIndex++;
    // Before the first stop both ends are that stop, after the last both are the last, and without
    // stops both are black.
    const lower = stops[upperIndex - 1] ?? stops[0] ?? BLACK;
    const upper = stops[upperIndex] ?? lower;
    // Equal positions would divide by zero; 1 takes the upper colour.
    const fraction = upper.yPos === lower.yPos ? 1 : (t - lower.yPos) / (upper.yPos - lower.yPos);
    const color = CHANNELS.map((channel) =>
      Math.trunc(lower[channel] + (upper[channel] - lower[channel]) * fraction),
    );
    for (let column = 0; column < width; column++) buffer.set(color, (row * width + column) * 4);
  }
  return buffer;
}

/** Samples a gradient of `height` rows at a position from 0 to 1. The channels run from 0 to 1. */
function computeColorAtHeight(stops: readonly ColorStop[], height: number, position: number): Vector3 {
  if (!height || position < 0 || position > 1) return new Vector3();
  const buffer = createImageBuffer(stops, 1, height);
  // At position 1 the upper row computed below equals `height`, so it is limited to the last row.
  const colorAt = (row: number) => new Vector3().fromArray(buffer, Math.min(row, height - 1) * 4);
  const exactRow = (height - 1) * position;
  const lowerRow = Math.floor(exactRow);
  // With an odd height the row at or above the position is taken unblended: 5 rows at 0.5 give
  // exactly row 2.
  const fraction = height % 2 === 1 ? 0 : exactRow - lowerRow;
  return colorAt(lowerRow)
    .lerp(colorAt(Math.floor(height * position)), fraction)
    .divideScalar(255);
}

function bufferToDataTexture(buffer: Uint8Array, width: number, height: number): DataTexture {
  const texture = new DataTexture(buffer, width, height, RGBAFormat, UnsignedByteType);
  // The linear minification filter set below reads no mipmaps.
  texture.generateMipmaps = false;
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearFilter;
  // three.js uploads the bytes only after the texture is marked like this.
  texture.needsUpdate = true;
  return texture;
}

function createTexture(stops: readonly ColorStop[], width: number, height: number): DataTexture {
  return bufferToDataTexture(createImageBuffer(stops, width, height), width, height);
}

export const GradientTextureGenerator = {
  createImageBuffer,
  computeColorAtHeight,
  bufferToDataTexture,
  createTexture,
};

/** Returns the sky's colour at the horizon, into which the ground's fog fades. */
export function findHorizonColor(stops: readonly ColorStop[]): Vector3 {
  // The exact row is 31 * 0.5 = 15.5, so the result is the mean of rows 15 and 16.
  return computeColorAtHeight(stops, 32, 0.5);
}
