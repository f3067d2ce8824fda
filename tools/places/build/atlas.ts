/*
 * Lays out the patches of a model in one square texture and computes the colour of their pixels.
 * Packing comes first, and its charts then tell the baking step where each patch goes. Patches,
 * charts and light grids are matched by index, so the three arrays must keep the same order.
 * Baking walks the pixels of each chart, combines material, diffuse light and sun in linear
 * colour, and tone-maps the result to bytes.
 */
import { Vector3 } from 'three';
import { type LightGrid, sampleChannel } from './light';
import type { Model, Patch } from './Model';
import { clamp, noise, smoothstep } from './noise';
import type { SkyColours } from './Sky';

/** A patch's rectangle in the atlas, in pixels, without its padding. */
export interface Chart {
  x: number;
  y: number;
  width: number;
  height: number;
}

/**
 * The start of a skyline span. The span reaches to the next corner's x, or to the atlas edge for
 * the last one, and is filled up to y.
 */
interface Corner {
  x: number;
  y: number;
}

/**
 * Both packing and baking call this, so that the border that is reserved is exactly the border
 * that is painted.
 */
const paddingOf = (chart: Chart) => (Math.min(chart.width, chart.height) < 12 ? 1 : 2);

/** Packs all patches into a square atlas at the highest resolution that fits. */
export function pack(patches: Patch[], size: number): Chart[] {
  const order = patches.map((_, index) => index);
  const charts: Chart[] = patches.map(() => ({ x: 0, y: 0, width: 0, height: 0 }));
  // Tries one resolution and overwrites the shared charts as it goes, so a failed attempt leaves
  // them partly placed.
  const fits = (perMetre: number): boolean => {
    patches.forEach((patch, index) => {
      const scale = perMetre * (patch.options.density ?? 1);
      const chart = charts[index] as Chart;
      // The upper limit leaves room for two pixels of padding on either side, so even a huge patch
      // can fit the atlas width.
      chart.width = clamp(Math.round(patch.width * scale), 3, size - 4);
      chart.height = clamp(Math.round(patch.height * scale), 3, size - 4);
    });
    // Placing the tallest first wastes less space. The index breaks ties, so the result doesn't
    // depend on the order left by the previous attempt.
    order.sort((a, b) => (charts[b] as Chart).height - (charts[a] as Chart).height || a - b);
    // The skyline: the filled height above each span of the bottom edge.
    let skyline: Corner[] = [{ x: 0, y: 0 }];
    for (const index of order) {
      const chart = charts[index] as Chart;
      const padding = paddingOf(chart);
      const [width, height] = [chart.width + 2 * padding, chart.height + 2 * padding];
      let [bestX, bestY] = [-1, size];
      for (let i = 0; i < skyline.length; i++) {
        const { x } = skyline[i] as Corner;
        // Corners are sorted by x, so those further right can't have room either.
        if (x + width > size) break;
        let y = 0;
        // A chart rests on the highest span beneath it. The lowest resting place wins, and the
        // leftmost one among equals.
        for (let k = i; k < skyline.length && (skyline[k] as Corner).x < x + width; k++) {
          y = Math.max(y, (skyline[k] as Corner).y);
          if (y >= bestY) break;
        }
        if (y < bestY) [bestX, bestY] = [x, y];
      }
      if (bestX < 0 || bestY + height > size) return false;
      chart.x = bestX + padding;
      chart.y = bestY + padding;
      const end = bestX + width;
      let previousY = 0;
      // Finds the skyline's height at the chart's right end, where the old outline must resume.
      // For example, a padded chart of 10 by 8 on an empty atlas turns the corner (0, 0) into (0,
      // 8) and (10, 0).
      for (const step of skyline) if (step.x <= end) previousY = step.y;
      const rest = skyline.filter((step) => step.x < bestX || step.x > end);
      rest.push({ x: bestX, y: bestY + height });
      if (end < size) rest.push({ x: end, y: skyline.find((step) => step.x === end)?.y ?? previousY });
      skyline = rest.sort((a, b) => a.x - b.x);
    }
    return true;
  };
  // Bisects the pixels per metre. After 18 halvings the interval of 1196 is under 0.005 wide.
  let [low, high] = [4, 1200];
  for (let i = 0; i < 18; i++) {
    const middle = (low + high) / 2;
    if (fits(middle)) low = middle;
    else high = middle;
  }
  // The last attempt may have failed or used another resolution, so pack again at the best one
  // found.
  fits(low);
  return charts;
}

/** Tone-maps daylight to the display range, with soft highlights and warm shadows. */
export function toneMap(light: number, exposure: number): number {
  // The curve tends to 2.51 / 2.43, slightly above 1, hence the clamp. The last step is the sRGB
  // encoding: an exposed value of 1 becomes 0.80 linear and about 0.91 encoded.
  const x = light * exposure;
  const y = (x * (2.51 * x + 0.03)) / (x * (2.43 * x + 0.59) + 0.14);
  const linear = clamp(y);
  return linear <= 0.0031308 ? linear * 12.92 : 1.055 * linear ** (1 / 2.4) - 0.055;
}

/** Bilinearly samples all six channels of a diffuse light grid at (u, v). */
function sampleGrid(
  grid: Float32Array,
  columns: number,
  rows: number,
  u: number,
  v: number,
  out: Float32Array,
): void {
  // The grid's first and last samples lie on the patch's edges. With 5 columns, u = 0.3 gives x =
  // 1.2, which is 80% of column 1 and 20% of column 2. Padding pixels have u or v outside 0..1 and
  // take the edge value.
  const x = Math.min(columns - 1, Math.max(0, u * (columns - 1)));
  const y = Math.min(rows - 1, Math.max(0, v * (rows - 1)));
  const [x0, y0] = [Math.floor(x), Math.floor(y)];
  const right = x0 + 1 < columns ? 6 : 0;
  const up = y0 + 1 < rows ? columns * 6 : 0;
  const at = (y0 * columns + x0) * 6;
  const [fx, fy] = [x - x0, y - y0];
  for (let i = 0; i < 6; i++) {
    const low = (grid[at + i] as number) * (1 - fx) + (grid[at + right + i] as number) * fx;
    const high = (grid[at + up + i] as number) * (1 - fx) + (grid[at + up + right + i] as number) * fx;
    out[i] = low * (1 - fy) + high * fy;
  }
}

/** Bakes the atlas: every patch's material multiplied by its lighting. */
export function bakeTexture(
  { patches }: Model,
  charts: Chart[],
  light: LightGrid[],
  sky: SkyColours,
  exposure: number,
  size: number,
): Buffer {
  const image = Buffer.alloc(size * size * 3);
  const out = new Float32Array(5);
  const toSun = new Vector3(...sky.sun).normalize();
  const [t, b, n, a, c] = [new Vector3(), new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  // A lookup table, since the curve is the costliest step per pixel.
  const curve = new Uint8Array(8192);
  // Entries are spaced by square root, which gives dark tones more of them. The table covers light
  // from 0 to 16: a value of 1 maps to entry 2048, and anything above 16 uses the last entry.
  for (let i = 0; i < curve.length; i++) curve[i] = Math.round(255 * toneMap((i / 8191) ** 2 * 16, exposure));
  const tone = (value: number) =>
    curve[Math.min(8191, Math.round(Math.sqrt(Math.max(0, value) / 16) * 8191))] as number;

  patches.forEach((patch, index) => {
    const chart = charts[index] as Chart;
    const grid = light[index] as LightGrid;
    const { options, surface } = patch;
    const padding = paddingOf(chart);
    const tint = options.tint ?? [1, 1, 1];
    const { columns, rows, diffuse } = grid;
    // Sets t, b and n to the unit vectors along u, along v and out of the front, from points 0.01
    // to either side. The clamps keep these points on the patch, so at an edge the difference is
    // one-sided.
    const updateFrame = (u: number, v: number) => {
      patch.at(Math.min(1, u + 0.01), v, a);
      t.copy(patch.at(Math.max(0, u - 0.01), v, c))
        .sub(a)
        .negate()
        .normalize();
      patch.at(u, Math.min(1, v + 0.01), a);
      b.copy(patch.at(u, Math.max(0, v - 0.01), c))
        .sub(a)
        .negate()
        .normalize();
      n.crossVectors(t, b).normalize();
    };
    updateFrame(0.5, 0.5);
    // A flat quad has four vertices, hence 8 numbers, and one frame from its centre is enough.
    // Leaves also keep their central frame.
    const isCurved = patch.tessellate(0).points.length > 8 && !patch.leaf;
    const diffuseSample = new Float32Array(6);
    // The padding is baked like the chart itself, with u and v slightly out of range, so that
    // filtered lookups at the border don't pick up a neighbouring chart.
    for (let row = -padding; row < chart.height + padding; row++) {
      const v = (row + 0.5) / chart.height;
      for (let column = -padding; column < chart.width + padding; column++) {
        const u = (column + 0.5) / chart.width;
        // Mirror the material around closed patches, so that there is no seam.
        const across = (patch.closed ? Math.abs(u - 0.5) : u) * patch.width;
        const x = patch.offset[0] + (options.rotateGrain ? v * patch.height : across);
        const y = patch.offset[1] + (options.rotateGrain ? across : v * patch.height);
        surface.sample(x, y, out);
        // The frame is costly, so it is refreshed at every fourth column and reused in between.
        if (isCurved && !(column & 3)) updateFrame(clamp(u), clamp(v));
        // With rotated grain, the material's y axis runs along u, so the slopes swap just as the
        // coordinates did.
        let dx = out[options.rotateGrain ? 4 : 3] as number;
        let dy = out[options.rotateGrain ? 3 : 4] as number;
        const slope = Math.sqrt(dx * dx + dy * dy);
        // Limits steep slopes but keeps their direction: (3, 4) has length 5 and becomes (0.9,
        // 1.2).
        if (slope > 1.5) {
          dx *= 1.5 / slope;
          dy *= 1.5 / slope;
        }
        const normalZ = 1 / Math.sqrt(1 + dx * dx + dy * dy);
        sampleGrid(diffuse, columns, rows, u, v, diffuseSample);
        // Directional diffuse light brightens the slopes that face it.
        const lit =
          1 + 1.7 * (dx * (diffuseSample[3] as number) + dy * (diffuseSample[4] as number)) * normalZ;
        const relief = clamp(lit, 0.35, 1.9);
        // A single sun value applies to the whole patch. Otherwise the sun has a grid of its own,
        // whose size may differ from the diffuse one.
        const shade =
          grid.sun.length === 1
            ? (grid.sun[0] as number)
            : sampleChannel(grid.sun, grid.sunColumns, grid.sunRows, u, v, 1, 0);
        let sun = 0;
        if (shade > 0.003) {
          const facing = n.dot(toSun);
          // Leaves ignore which side faces the sun and keep 0.35 even edge-on. Other patches use
          // the normal tilted by the material's slope, and get nothing when it points away.
          sun = patch.leaf
            ? shade * (0.35 + 0.5 * Math.abs(facing))
            : shade * Math.max(0, (facing + dx * t.dot(toSun) + dy * b.dot(toSun)) * normalZ);
        }
        let worn = 1;
        if (options.wear) {
          // The distance to the nearest edge is in metres, so the worn band doesn't widen with the
          // patch or the resolution.
          const edge = Math.min(
            u * patch.width,
            (1 - u) * patch.width,
            v * patch.height,
            (1 - v) * patch.height,
          );
          worn += options.wear * smoothstep(0.014, 0.001, edge) * (0.4 + noise(x * 40, y * 40, index));
        }
        const at = ((chart.y + row) * size + chart.x + column) * 3;
        let grey = 0;
        for (let i = 0; i < 3; i++) {
          const base = out[i] as number;
          const albedo = base * (tint[i] as number) * worn;
          const lit = (diffuseSample[i] as number) * relief + sun * (sky.sunlight[i] as number);
          // Emissive surfaces barely show incoming light.
          const value = options.emissive
            ? base * ((options.emissive[i] as number) + Math.min(lit, 0.3))
            : albedo * lit;
          // Reuses the sample buffer for the lit colour. The slopes were read before, and the next
          // pixel's sample overwrites it.
          out[i] = value;
          grey += value / 3;
        }
        // The tone curve increases saturation, so desaturate slightly to compensate.
        for (let i = 0; i < 3; i++) image[at + i] = tone((out[i] as number) * 0.82 + grey * 0.18);
      }
    }
  });
  return image;
}
