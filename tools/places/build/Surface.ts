/** Red, green and blue. */
export type Colour = readonly [number, number, number];

/**
 * A material. For a point in metres, `sample` writes the linear colour to `out[0..2]` and the slope along x and y to
 * `out[3..4]`.
 */
export interface Surface {
  sample(x: number, y: number, out: Float32Array): void;
  /** The mean linear colour, used for bounce light. */
  mean: Colour;
}

const toLinear = (value: number) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4);

/** Converts a hex colour such as "#c8a27a" to linear. */
export function colour(hex: string): Colour {
  const n = Number.parseInt(hex.slice(1), 16);
  return [toLinear((n >> 16) / 255), toLinear(((n >> 8) & 255) / 255), toLinear((n & 255) / 255)];
}

export const blend = (a: Colour, b: Colour, t: number): Colour => [
  a[0] + (b[0] - a[0]) * t,
  a[1] + (b[1] - a[1]) * t,
  a[2] + (b[2] - a[2]) * t,
];
export const scale = (a: Colour, factor: number): Colour => [a[0] * factor, a[1] * factor, a[2] * factor];

/** Returns a material's colour and height at a point of its tile. Lengths are in metres. */
export type TexelFunction = (x: number, y: number) => { colour: Colour; height: number };

/** Builds a seamless square tile that repeats over the surface. */
export function tile(metres: number, pixels: number, evaluate: TexelFunction, relief = 1): Surface {
  const texels = new Float32Array(pixels * pixels * 5);
  const heights = new Float32Array(pixels * pixels);
  const mean: [number, number, number] = [0, 0, 0];
  for (let row = 0, at = 0; row < pixels; row++) {
    for (let column = 0; column < pixels; column++, at++) {
      const point = evaluate((column / pixels) * metres, (row / pixels) * metres);
      heights[at] = point.height;
      for (let i = 0; i < 3; i++) {
        const value = Math.max(0, point.colour[i] as number);
        texels[at * 5 + i] = value;
        mean[i] = (mean[i] as number) + value / (pixels * pixels);
      }
    }
  }
  const slope = (relief * pixels) / metres / 2;
  const height = (column: number, row: number) =>
    heights[((row + pixels) % pixels) * pixels + ((column + pixels) % pixels)] as number;
  for (let row = 0, at = 0; row < pixels; row++) {
    for (let column = 0; column < pixels; column++, at++) {
      texels[at * 5 + 3] = (height(column - 1, row) - height(column + 1, row)) * slope;
      texels[at * 5 + 4] = (height(column, row - 1) - height(column, row + 1)) * slope;
    }
  }
  const perMetre = pixels / metres;
  return {
    mean,
    sample(x, y, out) {
      let fx = (x * perMetre) % pixels;
      let fy = (y * perMetre) % pixels;
      if (fx < 0) fx += pixels;
      if (fy < 0) fy += pixels;
      const x0 = Math.floor(fx) % pixels;
      const y0 = Math.floor(fy) % pixels;
      const x1 = x0 + 1 === pixels ? 0 : x0 + 1;
      const y1 = y0 + 1 === pixels ? 0 : y0 + 1;
      const u = fx - Math.floor(fx);
      const v = fy - Math.floor(fy);
      const a = (y0 * pixels + x0) * 5;
      const b = (y0 * pixels + x1) * 5;
      const c = (y1 * pixels + x0) * 5;
      const d = (y1 * pixels + x1) * 5;
      for (let i = 0; i < 5; i++) {
        const top = (texels[a + i] as number) * (1 - u) + (texels[b + i] as number) * u;
        const bottom = (texels[c + i] as number) * (1 - u) + (texels[d + i] as number) * u;
        out[i] = top * (1 - v) + bottom * v;
      }
    },
  };
}

/** A non-repeating material evaluated per point, e.g. for paintings and rugs. */
export function procedural(mean: Colour, evaluate: (x: number, y: number) => Colour): Surface {
  return {
    mean,
    sample(x, y, out) {
      const c = evaluate(x, y);
      out[0] = c[0];
      out[1] = c[1];
      out[2] = c[2];
      out[3] = 0;
      out[4] = 0;
    },
  };
}
