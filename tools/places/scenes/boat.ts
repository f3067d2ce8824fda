/*
 * Shapes a rowing boat around one function, `hullPoint`, which turns a place along the hull and a
 * fraction of its height into a point. Planks, lining, rails, ribs, stern and stem all sample it,
 * so a change to the three curves moves them together; the seats read the curves directly. `hull`
 * needs at least two surfaces, because the planks cycle through it and the stern board takes the
 * second.
 */
import type { Model, Point } from '../build/Model';
import type { Surface } from '../build/Surface';

/** The hull's half-width and gunwale height, from the stern (0) to the bow (1). */
const beam = (s: number) => 0.6 * Math.max(0, Math.sin(Math.PI * (0.29 + 0.71 * s))) ** 0.72;
const depth = (s: number) => 0.44 + 0.2 * s * s + 0.04 * (1 - s) ** 2;
const keel = (s: number) => 0.3 * s ** 5;

/** A clinker-built rowing boat along z, `length` metres long, with its bow towards -z and its keel at y = 0. */
export function boat(
  model: Model,
  hull: Surface[],
  inside: Surface,
  trim: Surface,
  length: number,
  thwarts = true,
): void {
  // v runs from the keel (0) to the gunwale (1), and a negative `out` moves the point inwards. The
  // beam factor fades that offset once the half-width drops below 0.125, so the two sides still
  // meet at the bow.
  const hullPoint = (s: number, v: number, side: number, out: number): Point => {
    const angle = (v * Math.PI) / 2;
    return [
      side * (beam(s) * Math.sin(angle) ** 0.8 + out * Math.min(1, beam(s) * 8)),
      keel(s) + (depth(s) - keel(s) * 0.6) * (1 - Math.cos(angle)) ** 0.85 + out * 0.3,
      (0.5 - s) * length,
    ];
  };
  const strakes = 7;
  for (const side of [-1, 1]) {
    for (let i = 0; i < strakes; i++) {
      const [low, high] = [i / strakes, (i + 1.04) / strakes];
      // Each plank overlaps the one below it.
      model.sheet(
        hull[i % hull.length] as Surface,
        [length, 0.13],
        [16, 1],
        (u, v) => {
          // Mirroring a side flips the winding of its sheet, so u is reversed on one of them. The
          // lining reverses the other one and therefore faces inwards.
          const s = side > 0 ? u : 1 - u;
          // The lower edge stands 0.020 out and the upper edge 0.004, which leaves a lip over the
          // plank beneath.
          return hullPoint(s, low + (high - low) * v, side, 0.016 * (1 - v) + 0.004);
        },
        { wear: 0.3, density: 1.2 },
      );
    }
    model.sheet(inside, [length, 0.8], [16, 6], (u, v) => hullPoint(side > 0 ? 1 - u : u, v, side, -0.012), {
      density: 1.2,
    });
    model.tube(
      trim,
      Array.from({ length: 11 }, (_, i) => {
        const at = hullPoint(i / 10, 1, side, 0);
        return [at[0], at[1] + 0.005, at[2]] as Point;
      }),
      0.024,
      6,
      18,
    );
    for (let i = 1; i < 9; i++) {
      const s = i / 10;
      model.tube(
        trim,
        [0.08, 0.35, 0.62, 0.85, 0.98].map((v) => hullPoint(s, v, side, -0.022)),
        0.012,
        4,
        6,
        { maxLod: 1 },
      );
    }
  }
  // The stern board, the stem and the seats.
  model.sheet(
    hull[1] as Surface,
    [1, 0.5],
    [8, 4],
    (u, v) => {
      const at = hullPoint(0, v, 1, 0);
      return [at[0] * (u * 2 - 1), at[1], at[2] + 0.01];
    },
    { wear: 0.3 },
  );
  model.sheet(trim, [1, 0.5], [8, 4], (u, v) => {
    const at = hullPoint(0, v, 1, 0);
    return [at[0] * (1 - u * 2), at[1], at[2] - 0.02];
  });
  model.tube(
    trim,
    [0, 0.3, 0.7, 1].map((v) => {
      const at = hullPoint(1, v, 1, 0);
      return [0, at[1] + (v === 1 ? 0.08 : 0), at[2] - 0.005 - 0.03 * v * v] as Point;
    }),
    0.032,
    6,
    6,
  );
  if (!thwarts) return;
  for (const s of [0.14, 0.42, 0.68]) {
    model.box(
      trim,
      [0, depth(s) * 0.66, (0.5 - s) * length],
      [beam(s) * 1.82, 0.03, 0.2],
      { wear: 0.4 },
      'fbtu',
    );
  }
}
