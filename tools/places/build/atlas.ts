import { Vector3 } from 'three';
import { between, type LightGrid } from './light';
import type { Model, Piece } from './Model';
import { clamp, noise, smooth } from './noise';
import type { SkyColours } from './Sky';

/** A patch's rectangle in the atlas, in pixels, without its padding. */
export interface Chart {
  x: number;
  y: number;
  width: number;
  height: number;
}

interface Corner {
  x: number;
  y: number;
}

const margin = (chart: Chart) => (Math.min(chart.width, chart.height) < 12 ? 1 : 2);

/** Packs all patches into a square atlas at the highest resolution that fits. */
export function pack(pieces: Piece[], size: number): Chart[] {
  const order = pieces.map((_, index) => index);
  const charts: Chart[] = pieces.map(() => ({ x: 0, y: 0, width: 0, height: 0 }));
  const fits = (perMetre: number): boolean => {
    pieces.forEach((piece, index) => {
      const each = perMetre * (piece.look.density ?? 1);
      const chart = charts[index] as Chart;
      chart.width = clamp(Math.round(piece.width * each), 3, size - 4);
      chart.height = clamp(Math.round(piece.height * each), 3, size - 4);
    });
    order.sort((a, b) => (charts[b] as Chart).height - (charts[a] as Chart).height || a - b);
    // The skyline: the filled height above each span of the bottom edge.
    let line: Corner[] = [{ x: 0, y: 0 }];
    for (const index of order) {
      const chart = charts[index] as Chart;
      const gap = margin(chart);
      const [width, height] = [chart.width + 2 * gap, chart.height + 2 * gap];
      let [bestX, bestY] = [-1, size];
      for (let i = 0; i < line.length; i++) {
        const { x } = line[i] as Corner;
        if (x + width > size) break;
        let y = 0;
        for (let k = i; k < line.length && (line[k] as Corner).x < x + width; k++) {
          y = Math.max(y, (line[k] as Corner).y);
          if (y >= bestY) break;
        }
        if (y < bestY) [bestX, bestY] = [x, y];
      }
      if (bestX < 0 || bestY + height > size) return false;
      chart.x = bestX + gap;
      chart.y = bestY + gap;
      const end = bestX + width;
      let behind = 0;
      for (const step of line) if (step.x <= end) behind = step.y;
      const rest = line.filter((step) => step.x < bestX || step.x > end);
      rest.push({ x: bestX, y: bestY + height });
      if (end < size) rest.push({ x: end, y: line.find((step) => step.x === end)?.y ?? behind });
      line = rest.sort((a, b) => a.x - b.x);
    }
    return true;
  };
  let [low, high] = [4, 1200];
  for (let i = 0; i < 18; i++) {
    const middle = (low + high) / 2;
    if (fits(middle)) low = middle;
    else high = middle;
  }
  fits(low);
  return charts;
}

/** Tone-maps daylight to the display range, with soft highlights and warm shadows. */
export function toneMap(light: number, exposure: number): number {
  const x = light * exposure;
  const y = (x * (2.51 * x + 0.03)) / (x * (2.43 * x + 0.59) + 0.14);
  const linear = clamp(y);
  return linear <= 0.0031308 ? linear * 12.92 : 1.055 * linear ** (1 / 2.4) - 0.055;
}

/** Bilinearly samples all six channels of a diffuse light grid at (u, v). */
function lookUp(
  grid: Float32Array,
  columns: number,
  rows: number,
  u: number,
  v: number,
  out: Float32Array,
): void {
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
export function paint(
  { pieces }: Model,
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
  for (let i = 0; i < curve.length; i++) curve[i] = Math.round(255 * toneMap((i / 8191) ** 2 * 16, exposure));
  const tone = (value: number) =>
    curve[Math.min(8191, Math.round(Math.sqrt(Math.max(0, value) / 16) * 8191))] as number;

  pieces.forEach((piece, index) => {
    const chart = charts[index] as Chart;
    const grid = light[index] as LightGrid;
    const { look, surface } = piece;
    const gap = margin(chart);
    const tint = look.tint ?? [1, 1, 1];
    const { columns, rows, soft } = grid;
    const axes = (u: number, v: number) => {
      piece.at(Math.min(1, u + 0.01), v, a);
      t.copy(piece.at(Math.max(0, u - 0.01), v, c))
        .sub(a)
        .negate()
        .normalize();
      piece.at(u, Math.min(1, v + 0.01), a);
      b.copy(piece.at(u, Math.max(0, v - 0.01), c))
        .sub(a)
        .negate()
        .normalize();
      n.crossVectors(t, b).normalize();
    };
    axes(0.5, 0.5);
    const bent = piece.net(0).points.length > 8 && !piece.leaf;
    const here = new Float32Array(6);
    for (let row = -gap; row < chart.height + gap; row++) {
      const v = (row + 0.5) / chart.height;
      for (let column = -gap; column < chart.width + gap; column++) {
        const u = (column + 0.5) / chart.width;
        // Mirror the material around closed patches, so that there is no seam.
        const across = (piece.round ? Math.abs(u - 0.5) : u) * piece.width;
        const x = piece.from[0] + (look.turn ? v * piece.height : across);
        const y = piece.from[1] + (look.turn ? across : v * piece.height);
        surface.sample(x, y, out);
        if (bent && !(column & 3)) axes(clamp(u), clamp(v));
        let dx = out[look.turn ? 4 : 3] as number;
        let dy = out[look.turn ? 3 : 4] as number;
        const steep = Math.sqrt(dx * dx + dy * dy);
        if (steep > 1.5) {
          dx *= 1.5 / steep;
          dy *= 1.5 / steep;
        }
        const down = 1 / Math.sqrt(1 + dx * dx + dy * dy);
        lookUp(soft, columns, rows, u, v, here);
        // Directional diffuse light brightens the slopes that face it.
        const lit = 1 + 1.7 * (dx * (here[3] as number) + dy * (here[4] as number)) * down;
        const relief = clamp(lit, 0.35, 1.9);
        const shade =
          grid.sun.length === 1
            ? (grid.sun[0] as number)
            : between(grid.sun, grid.sunColumns, grid.sunRows, u, v, 1, 0);
        let sun = 0;
        if (shade > 0.003) {
          const facing = n.dot(toSun);
          sun = piece.leaf
            ? shade * (0.35 + 0.5 * Math.abs(facing))
            : shade * Math.max(0, (facing + dx * t.dot(toSun) + dy * b.dot(toSun)) * down);
        }
        let worn = 1;
        if (look.wear) {
          const edge = Math.min(
            u * piece.width,
            (1 - u) * piece.width,
            v * piece.height,
            (1 - v) * piece.height,
          );
          worn += look.wear * smooth(0.014, 0.001, edge) * (0.4 + noise(x * 40, y * 40, index));
        }
        const at = ((chart.y + row) * size + chart.x + column) * 3;
        let grey = 0;
        for (let i = 0; i < 3; i++) {
          const body = out[i] as number;
          const albedo = body * (tint[i] as number) * worn;
          const lit = (here[i] as number) * relief + sun * (sky.sunlight[i] as number);
          // Emissive surfaces barely show incoming light.
          const value = look.glow ? body * ((look.glow[i] as number) + Math.min(lit, 0.3)) : albedo * lit;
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
