/*
 * Builds plants out of leaf patches, sheets, tubes and lathes added to a model. Crowns and
 * creepers place their leaves through one shared helper, a tree ends each bough in a crown, and
 * blades are sheets bent into an arc. The random plants seed their own generator, so the order of
 * draws matters: one extra draw changes everything drawn after it. Leaf surfaces are cached by
 * colour and shared between plants.
 */
import type { Model, PatchOptions, Point, Point2 } from '../build/Model';
import { foliage, leaf } from '../build/materials';
import { createRandom, fbm, hash } from '../build/noise';
import type { Surface } from '../build/Surface';

const lerp = (a: Point, b: Point, t: number): Point => [
  a[0] + (b[0] - a[0]) * t,
  a[1] + (b[1] - a[1]) * t,
  a[2] + (b[2] - a[2]) * t,
];

export interface Leaves {
  /** Colours, from the shaded interior to the tips. */
  palette: string[];
  /**
   * The nominal length in metres; each leaf is scaled by 0.7 to 1.25, so 0.13 gives about 0.09 to
   * 0.16.
   */
  length: number;
  /** Width as a fraction of the length. */
  aspect?: number;
  /** The colour of the blossoms, and their fraction of all leaves. */
  blossom?: string;
  /**
   * Used as a probability per leaf. It has no effect without a blossom colour, and a colour
   * without a fraction gives no blossoms.
   */
  blossomFraction?: number;
}

/**
 * Leaves of one colour share a single surface object, however many plants use it.
 */
const surfaces = new Map<string, Surface>();
const green = (hex: string) => {
  const surface = surfaces.get(hex) ?? leaf(hex);
  surfaces.set(hex, surface);
  return surface;
};

/** Adds one leaf that points outwards and droops slightly. */
function addLeaf(
  model: Model,
  at: Point,
  out: Point,
  leaves: Leaves,
  random: ReturnType<typeof createRandom>,
): void {
  const size = leaves.length * random.between(0.7, 1.25);
  const azimuth = random.between(0, Math.PI * 2);
  // The outward direction is mixed with a random horizontal one of length 0.9, and its height is
  // halved, so that neighbouring leaves don't all point the same way.
  const lean: Point = [
    out[0] + 0.9 * Math.cos(azimuth),
    out[1] * 0.5 + random.between(-0.25, 0.35),
    out[2] + 0.9 * Math.sin(azimuth),
  ];
  const long = size / Math.hypot(...lean);
  // The draw happens only when a blossom colour is set, so adding one also changes the random
  // sequence for all later leaves.
  const blossom = leaves.blossom !== undefined && random.next() < (leaves.blossomFraction ?? 0);
  const width = size * (blossom ? 0.9 : (leaves.aspect ?? 0.5));
  // The horizontal part is at right angles to that of lean; the random height tips the blade
  // sideways.
  const side: Point = [-lean[2], random.between(-0.5, 0.5), lean[0]];
  const across = width / Math.hypot(...side);
  // The maxLod value comes from a hash of the patch count, not from the generator, so it leaves
  // the random sequence alone but changes when patches are added earlier. With an even hash about
  // 62 % of the leaves get 0, 25 % get 1 and 13 % get 2.
  model.leaf(
    green(blossom ? (leaves.blossom as string) : random.pick(leaves.palette)),
    at,
    [lean[0] * long, lean[1] * long, lean[2] * long],
    [side[0] * across, side[1] * across, side[2] * across],
    { maxLod: hash(model.patches.length, 4) < 0.62 ? 0 : hash(model.patches.length, 5) < 0.65 ? 1 : 2 },
  );
}

/** Leaves scattered over a lumpy ellipsoid of dense foliage. */
export function crown(
  model: Model,
  centre: Point,
  size: Point,
  count: number,
  leaves: Leaves,
  seed = 1,
): void {
  const random = createRandom(seed * 977 + 13);
  const [x0, y0, z0] = centre;
  // Both the inner sheet and the leaves use this lumpy radius, so the leaves follow the bumps of
  // the foliage below them.
  const radiusAt = (x: number, y: number, z: number) =>
    0.7 + 0.6 * fbm(x * 1.9 + seed * 3 + 9, y * 1.9 + z * 1.6 + 9, seed, 3);
  const large = Math.max(...size) > 0.6;
  model.sheet(
    foliage(leaves.palette, '#1d2814', Math.min(0.25, Math.max(0.08, leaves.length))),
    [Math.PI * 1.7 * size[0], Math.PI * 0.85 * size[1]],
    large ? [16, 10] : [10, 6],
    (u, v) => {
      // The latitude stops 1.8 degrees short of each pole, so the first and last rows of the grid
      // don't collapse into a point.
      const [a, b] = [u * Math.PI * 2, (v - 0.5) * Math.PI * 0.98];
      const [x, y, z] = [Math.sin(a) * Math.cos(b), Math.sin(b), Math.cos(a) * Math.cos(b)];
      const distance = 0.86 * radiusAt(x, y, z);
      return [x0 + x * size[0] * distance, y0 + y * size[1] * distance, z0 + z * size[2] * distance];
    },
    { noCollision: true, density: 0.6, tint: [0.95, 0.97, 0.9] },
  );
  for (let i = 0; i < count; i++) {
    // An even draw of height and angle spreads directions evenly over a sphere. Starting at -0.85
    // leaves the underside bare.
    const y = random.between(-0.85, 1);
    const angle = random.between(0, Math.PI * 2);
    const flat = Math.sqrt(1 - y * y);
    const out: Point = [flat * Math.cos(angle), y, flat * Math.sin(angle)];
    // Leaves start at 0.8 to 0.95 of the radius, on either side of the sheet at 0.86, so they seem
    // to grow out of it.
    const distance = radiusAt(...out) * random.between(0.8, 0.95);
    addLeaf(
      model,
      [x0 + out[0] * size[0] * distance, y0 + y * size[1] * distance, z0 + out[2] * size[2] * distance],
      out,
      leaves,
      random,
    );
  }
}

/** An ellipsoid, e.g. for fruit, pebbles and bulbs. */
export function ball(
  model: Model,
  surface: Surface,
  base: Point,
  radius: number,
  height: number,
  options: PatchOptions = {},
): void {
  // Half a circle from bottom to top, so base is the lowest point and not the centre. The tiny
  // minimum keeps the end rings from having zero radius.
  const profile = Array.from({ length: 6 }, (_, i): Point2 => {
    const angle = (i / 5) * Math.PI;
    return [Math.max(0.0005, radius * Math.sin(angle)), (height / 2) * (1 - Math.cos(angle))];
  });
  model.lathe(surface, base, profile, 8, { noCollision: true, ...options });
}

/** A climbing plant along a polyline. `spread` is the leaves' maximum distance from the stem. */
export function creeper(
  model: Model,
  bark: Surface,
  points: Point[],
  count: number,
  spread: number,
  out: Point,
  leaves: Leaves,
  seed = 1,
): void {
  const random = createRandom(seed * 613 + 7);
  model.tube(bark, points, (t) => 0.028 * (1 - 0.7 * t), 5, points.length * 2, { noCollision: true });
  for (let i = 0; i < count; i++) {
    // The whole part of t selects a segment and the rest a place on it: 2.5 lies halfway between
    // points 2 and 3. At least two points are needed, and short segments get as many leaves as
    // long ones.
    const t = random.next() * (points.length - 1);
    const stem = lerp(points[Math.floor(t)] as Point, points[Math.floor(t) + 1] as Point, t % 1);
    // The sum of two draws minus one is signed and clusters around zero, so leaves are densest
    // near the stem.
    const radiusAt = () => (random.next() + random.next() - 1) * spread;
    const off = Math.abs(radiusAt()) * 0.5 + 0.02;
    // Along a nonzero x or z of out the leaf is pushed to that side by at least 0.02 times it,
    // which keeps it off the wall; the other axes scatter both ways.
    const at: Point = [
      stem[0] + (out[0] ? out[0] * off : radiusAt()),
      stem[1] + radiusAt() * 0.8,
      stem[2] + (out[2] ? out[2] * off : radiusAt()),
    ];
    addLeaf(model, at, out, leaves, random);
  }
}

/** A small tree with a few boughs. */
export function tree(
  model: Model,
  bark: Surface,
  base: Point,
  height: number,
  spread: number,
  count: number,
  leaves: Leaves,
  seed = 1,
): void {
  const random = createRandom(seed * 331 + 5);
  const [x, y, z] = base;
  const fork = y + height * 0.45;
  const lean = [random.between(-0.1, 0.1), random.between(-0.1, 0.1)] as const;
  const thickness = height * 0.028;
  model.tube(
    bark,
    [base, [x + lean[0] * 0.6, y + height * 0.22, z - lean[1]], [x + lean[0], fork, z + lean[1]]],
    (t) => thickness * (1.25 - 0.45 * t),
    7,
    5,
  );
  const boughs = 5;
  for (let i = 0; i < boughs; i++) {
    const angle = (i / boughs) * Math.PI * 2 + random.between(-0.4, 0.4);
    const distance = spread * random.between(0.4, 0.7);
    const tip: Point = [
      x + lean[0] + Math.cos(angle) * distance,
      y + height * random.between(0.72, 0.95),
      z + lean[1] + Math.sin(angle) * distance,
    ];
    // Boughs start 5 cm below the fork, inside the trunk, which hides the joint.
    const start: Point = [x + lean[0], fork - 0.05, z + lean[1]];
    const centre = lerp(start, tip, 0.5);
    model.tube(
      bark,
      [start, [centre[0], centre[1] - 0.05, centre[2]], tip],
      (t) => thickness * 0.6 * (1 - 0.75 * t),
      5,
      4,
      {
        noCollision: true,
      },
    );
    const size = spread * random.between(0.42, 0.58);
    // The leaves are split over the five crowns and rounded, so a count of 12 gives 10.
    // Multiplying the seed by ten keeps the crowns of trees with different whole seeds distinct.
    crown(model, tip, [size, size * 0.72, size], Math.round(count / boughs), leaves, seed * 10 + i);
  }
}

/** Long blades that bend outwards: grasses, agaves, palms in a pot. */
export function blades(
  model: Model,
  base: Point,
  count: number,
  length: number,
  width: number,
  hexes: string[],
  seed = 1,
  upright = 0.7,
): void {
  const random = createRandom(seed * 199 + 3);
  for (let i = 0; i < count; i++) {
    // The blades wind around the base 2.4 times in total; with 30 of them each is 28.8 degrees
    // after the last, before the jitter.
    const angle = (i / count) * Math.PI * 2 * 2.4 + random.between(-0.3, 0.3);
    const distance = length * random.between(0.75, 1.1);
    const rise = upright * random.between(0.75, 1.2);
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    model.sheet(
      green(random.pick(hexes)),
      [width, distance],
      [1, 5],
      (u, v) => {
        const out = distance * (v * (1 - rise * 0.55) + 0.25 * v * v) * 0.75;
        // The blade rises and then sinks under the v * v term. With rise 0.7 it peaks at 0.29 of
        // its length about two thirds along and ends at 0.22.
        const up = distance * (v * rise * 1.25 - v * v * (0.55 + 0.35 * (1 - rise)));
        // The width starts at 54 % and is full at v = 0.4. The cap of 0.97 leaves a tip of about 9
        // %.
        const half = (u - 0.5) * width * Math.sin(Math.PI * Math.min(0.97, 0.18 + v * 0.8));
        return [base[0] + cos * out - sin * half, base[1] + up, base[2] + sin * out + cos * half];
      },
      { noCollision: true, density: 0.6 },
    );
  }
}

/** A pot with soil. `profile` overrides its shape, as fractions of the radius and height. */
export function pot(
  model: Model,
  surface: Surface,
  at: Point,
  radius: number,
  height: number,
  profile: Point2[] = [
    [0.66, 0],
    [0.78, 0.2],
    [0.93, 0.62],
    [0.97, 0.84],
    [1.08, 0.86],
    [1.1, 0.98],
    [1.02, 1],
    [0.94, 1],
    [0.92, 0.9],
  ],
): void {
  model.lathe(
    surface,
    at,
    profile.map(([r, y]) => [r * radius, y * height]),
    18,
    { density: 1.3 },
  );
  // The soil lies at 0.9 of the height and is a little wider than the default inner wall of 0.92,
  // so no gap shows. A custom profile has to suit the same level.
  model.disc(soil, [at[0], at[1] + height * 0.9, at[2]], radius * 0.95, 12);
}
/**
 * Declared after pot, which works because pot reads it only when called; a call before this module
 * has finished loading would throw.
 */
const soil = leaf('#3a2a1e', '#6a5340');
