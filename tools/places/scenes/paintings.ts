/*
 * Paints pictures from formulas and hangs them as framed canvases. Each entry of a fixed table
 * takes a size in metres and returns a procedural surface, whose colour function starts from a
 * ground colour and overwrites it with shapes. The exported function picks an entry by index and
 * builds canvas and frame inside one group, so its numbers are relative to the picture's centre.
 */
import type { Model, Point } from '../build/Model';
import { fbm, hash, noise, smoothstep } from '../build/noise';
import { blend, type Colour, colour, procedural, type Surface, scale } from '../build/Surface';

/**
 * The cast promises five colours, so each list needs five entries even where fewer are unpacked.
 */
const pick = (hexes: string[]) => hexes.map(colour) as [Colour, Colour, Colour, Colour, Colour];

/** Procedural paintings of `w` by `h` metres, each with a small palette. */
const PAINTINGS: ((w: number, h: number) => Surface)[] = [
  // Hills in the mist.
  (w, h) => {
    const [sky, sun, far, middle, near] = pick(['#f3d9b8', '#f08c4a', '#9fa8b8', '#54708a', '#20384c']);
    return procedural(middle, (x, y) => {
      const [u, v] = [x / w, y / h];
      let c = blend(sky, sun, smoothstep(0.95, 0.35, v) * 0.45);
      // The distance is taken in metres, not in fractions, so the sun stays round when w and h
      // differ.
      if (Math.hypot((u - 0.66) * w, (v - 0.66) * h) < 0.13 * w) c = sun;
      const ridges: [number, number, Colour][] = [
        [0.52, 3, far],
        [0.38, 4, middle],
        [0.2, 3, near],
      ];
      // Ridges run from far to near and a later one overwrites an earlier one, so reordering them
      // would put distant hills in front.
      ridges.forEach(([base, step, tone], i) => {
        const ridge = base + 0.26 * (fbm(u * step + i * 5, i * 3.3, 9, 4) - 0.4);
        if (v < ridge) c = blend(tone, sky, smoothstep(0, 0.3, ridge - v) * 0.35);
      });
      return scale(c, 0.94 + 0.14 * noise(x * 190, y * 190, 3));
    });
  },
  // Cut paper: leaves and a moon.
  (w, h) => {
    const [ground, moon, green, rust, ink] = pick(['#efe4d2', '#f0b545', '#2f6b5a', '#c8502f', '#22333f']);
    return procedural(ground, (x, y) => {
      const [u, v] = [x / w - 0.5, y / h - 0.5];
      let c = ground;
      if (Math.hypot(u * w, (v - 0.2) * h) < 0.24 * w) c = moon;
      for (let i = 0; i < 7; i++) {
        // The leaves fan out from -1.2 to 1.2 radians around the upright one at i = 3, which is
        // 0.62 h long against 0.44 h for the outer two.
        const angle = -1.2 + i * 0.4;
        const [px, py] = [u * w, (v + 0.42) * h];
        const along = px * Math.sin(angle) + py * Math.cos(angle);
        const side = px * Math.cos(angle) - py * Math.sin(angle);
        const length = h * (0.62 - 0.06 * Math.abs(i - 3));
        const t = along / length;
        // The half-width peaks where t ** 0.8 is 0.5, at about t = 0.42, so a leaf is fullest
        // below its middle and narrows to a point at both ends.
        if (t > 0 && t < 1 && Math.abs(side) < 0.065 * w * Math.sin(Math.PI * t ** 0.8)) {
          c = Math.abs(side) < 0.004 ? ground : ([green, rust, ink][i % 3] as Colour);
        }
      }
      return scale(c, 0.95 + 0.1 * noise(x * 160, y * 160, 5));
    });
  },
  // Fields of colour with soft edges.
  (w, h) => {
    const [ground, top, line, low] = pick(['#7c2f2a', '#e2763b', '#f4c06a', '#2d2440', '#000000']);
    return procedural(top, (x, y) => {
      const [u, v] = [x / w, y / h];
      const wobble = 0.02 * (fbm(x * 9, y * 9, 3, 4) - 0.5);
      const inside = smoothstep(0.05, 0.09, Math.min(u, 1 - u) + wobble);
      const block = (from: number, to: number) =>
        inside * smoothstep(from, from + 0.03, v + wobble) * smoothstep(to, to - 0.03, v + wobble);
      let c = ground;
      c = blend(c, low, block(0.06, 0.36) * 0.95);
      c = blend(c, line, block(0.4, 0.5) * 0.95);
      c = blend(c, top, block(0.54, 0.94) * 0.95);
      return scale(c, 0.85 + 0.3 * fbm(x * 7, y * 22, 8, 4));
    });
  },
  // A harbour in brush strokes.
  (w, h) => {
    const [sky, sea, dark, sail, glow] = pick(['#a9c9d6', '#2f7187', '#183a4c', '#f6ead2', '#f3b27a']);
    return procedural(sea, (x, y) => {
      const stroke = 0.05 * (noise(x * 26, y * 8, 2) - 0.5);
      const [u, v] = [x / w + stroke * 0.3, y / h + stroke];
      let c =
        v > 0.45 ? blend(glow, sky, smoothstep(0.45, 0.8, v)) : blend(dark, sea, smoothstep(0, 0.45, v));
      if (v < 0.45 && noise(x * 14, y * 60, 7) > 0.66) c = blend(c, glow, 0.6);
      for (const [at, size] of [
        [0.3, 0.3],
        [0.62, 0.2],
        [0.82, 0.13],
      ] as const) {
        const t = (v - 0.42) / size;
        // The left edge closes in as t rises, which makes a triangular sail: the first one spans u
        // from 0.195 to 0.32 at its foot and from 0.3 to 0.32 at its top.
        if (t > 0 && t < 1 && u > at - 0.35 * size * (1 - t) && u < at + 0.02) c = sail;
        if (v > 0.4 && v < 0.425 && Math.abs(u - at) < size * 0.4) c = dark;
      }
      return scale(c, 0.85 + 0.3 * noise(x * 30, y * 70, 9));
    });
  },
  // Rings and arcs.
  (w, h) => {
    const palette = pick(['#f0ebe0', '#1f4e79', '#e8a33d', '#c94b3b', '#7fb0a3']);
    return procedural(palette[0], (x, y) => {
      const cell = w / 3;
      const [column, row] = [Math.floor(x / cell), Math.floor(y / cell)];
      const [cx, cy] = [hash(column, row, 1) < 0.5 ? 0 : 1, hash(column, row, 2) < 0.5 ? 0 : 1];
      const far = Math.hypot(x / cell - column - cx, y / cell - row - cy);
      const ring = Math.floor(far * 4);
      // Beyond one cell from the chosen corner the ground shows. Otherwise cell and ring shift the
      // colour: far = 0.6 gives ring 2, and in column 1, row 1 the index is (2 + 1 + 2) % 5 = 0.
      const c = far > 1 ? palette[0] : (palette[Math.abs(ring + column + row * 2) % 5] as Colour);
      return scale(c, 0.93 + 0.14 * noise(x * 120, y * 120, 4 + h));
    });
  },
];

/** A framed painting on a wall that faces +z. */
export function painting(
  model: Model,
  at: Point,
  yaw: number,
  w: number,
  h: number,
  index: number,
  frame: Surface,
): void {
  const depth = 0.045;
  model.group(at, yaw, () => {
    // The index must be 0 to 4, since the cast hides an undefined entry that would throw when
    // called. The canvas sits 1 cm behind the front of the frame.
    model.quad(
      (PAINTINGS[index] as (typeof PAINTINGS)[0])(w, h),
      [-w / 2, -h / 2, depth - 0.01],
      [w, 0, 0],
      [0, h, 0],
      {
        density: 1.7,
        offset: [0, 0],
      },
    );
    const edge = 0.035;
    const options = { wear: 0.4, density: 1.2 };
    // Each pass adds one upright and one crossbar. The uprights are 2 * edge taller than the
    // picture and fill the corners, so the crossbars are only w wide.
    for (const side of [-1, 1]) {
      model.box(
        frame,
        [(side * (w + edge)) / 2, -h / 2 - edge, depth / 2],
        [edge, h + 2 * edge, depth],
        options,
        'lrft',
      );
      model.box(frame, [0, side > 0 ? h / 2 : -h / 2 - edge, depth / 2], [w, edge, depth], options, 'ftu');
    }
  });
}
