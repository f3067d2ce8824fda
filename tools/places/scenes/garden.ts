/*
 * Lays out a walled garden around a pond and exports it as a scene with its lighting, walk and
 * trailers. POND and PATH drive the terrain: bank turns a position into a distance from the water,
 * ground turns that and the distance to the path into a height, and build asks ground where to set
 * rocks, trees and shrubs. Editing either constant reshapes the moss and moves what stands on it,
 * while the tea house and fences use fixed coordinates. The scattered details share one random
 * generator, so the order of the draws in build is part of the result.
 */
import type { Model, Point, Point2 } from '../build/Model';
import { ashlar, boards, cobbles, foliage, grit, plaster, turf, water, wood } from '../build/materials';
import { createRandom, fbm, smoothstep } from '../build/noise';
import type { Scene } from '../build/Scene';
import { colour, type Surface, scale } from '../build/Surface';
import { blades, crown, tree } from './plants';

const MAPLE = { palette: ['#c8452a', '#d9672f', '#b03324', '#e08a3c'], length: 0.12, aspect: 0.8 };
const PINE = { palette: ['#3f6a3c', '#54804a', '#2f5533', '#6b9356'], length: 0.13, aspect: 0.22 };
const SHRUB = { palette: ['#6c8f45', '#55793a', '#86a556', '#46692f'], length: 0.075, aspect: 0.6 };
const AZALEA = { ...SHRUB, blossom: '#e88fb0', blossomFraction: 0.3 };

/**
 * Centre and half-axes of the pond before the outline is bent. The three-lobed wobble moves the
 * real bank between 0.84 and 1.16 of these half-axes. The pebbles and boulders in build repeat the
 * same sine with the opposite sign to follow it, so the three formulas must change together.
 */
const POND = { x: 1.5, z: -0.9, rx: 1.95, rz: 1.35 };
/** A point's normalized distance from the pond's centre: 1 at the bank. */
const bank = (x: number, z: number) =>
  Math.hypot((x - POND.x) / POND.rx, (z - POND.z) / POND.rz) +
  0.16 * Math.sin(Math.atan2(z - POND.z, x - POND.x) * 3 + 1);
/**
 * Stone centres in walking order, ending at the tea house. The list flattens the terrain, places
 * the stones, keeps grass off the path and supplies the first points of the scene's walk. Only x
 * and z are read from it.
 */
const PATH: Point[] = [
  [-0.4, 0, 4.2],
  [-0.7, 0, 3.3],
  [-0.55, 0, 2.4],
  [-0.95, 0, 1.55],
  [-1.15, 0, 0.7],
  [-1.05, 0, -0.2],
  [-1.2, 0, -1.1],
  [-0.95, 0, -2],
  [-0.4, 0, -2.8],
];
/** The terrain height: flat along the path and at the water, with mossy mounds elsewhere. */
function ground(x: number, z: number): number {
  const near = Math.min(...PATH.map((stone) => Math.hypot(stone[0] - x, stone[2] - z)));
  const open = smoothstep(0.5, 1.7, near) * smoothstep(1.02, 1.6, bank(x, z));
  // The fractional power needs noise that is not negative, since JavaScript gives NaN for a
  // negative base. An exponent above 1 presses small values down, which leaves flats between the
  // mounds; noise of 0.5 gives about 0.21 m.
  const mound = 0.55 * fbm(x * 0.5 + 3, z * 0.5 + 8, 6, 3) ** 1.4;
  // The edges are passed in falling order, so the step is 1 inside and 0 outside: the basin is
  // 0.32 m deep up to a bank distance of 0.8 and back at level by 1.04. With the water at -0.1,
  // the visible waterline falls near 0.95.
  return open * mound - 0.32 * smoothstep(1.04, 0.8, bank(x, z));
}

/** A boulder: a sphere displaced by noise. */
function rock(model: Model, surface: Surface, at: Point, size: Point, seed: number, options = {}): void {
  model.sheet(
    surface,
    [Math.PI * 2 * size[0], Math.PI * size[1]],
    [14, 9],
    (u, v) => {
      // The factor 0.98 stops the wrap just short of the poles, so the first and last rows remain
      // small rings of about 3% of the radius and do not collapse into a point.
      const [a, b] = [u * Math.PI * 2, (v - 0.5) * Math.PI * 0.98];
      const [x, y, z] = [Math.sin(a) * Math.cos(b), Math.sin(b), Math.cos(a) * Math.cos(b)];
      // The noise is sampled at the point on the unit sphere, not at u and v, so both ends of the
      // wrap get the same displacement and the seam closes. Noise from 0 to 1 scales the radius
      // between 0.75 and 1.25.
      const displacement = 0.75 + 0.5 * fbm(x * 2.3 + seed * 3 + 9, y * 2.3 + z * 1.9 + 9, seed, 4);
      return [
        at[0] + x * size[0] * displacement,
        at[1] + y * size[1] * displacement,
        at[2] + z * size[2] * displacement,
      ];
    },
    options,
  );
}

/** A stone lantern with a lit window, about 1.3 m high. */
function lantern(model: Model, stone: Surface, at: Point): void {
  model.group(at, 0.4, () => {
    model.lathe(
      stone,
      [0, 0, 0],
      [
        [0.24, 0],
        [0.24, 0.08],
        [0.14, 0.14],
        [0.1, 0.2],
        [0.1, 0.58],
        [0.15, 0.62],
        [0.24, 0.7],
        [0.24, 0.76],
        [0.001, 0.76],
      ],
      6,
      { density: 1.4 },
    );
    for (const [x, z] of [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ] as const) {
      model.box(stone, [x * 0.12, 0.76, z * 0.12], [0.06, 0.24, 0.06], { density: 1.4 });
    }
    model.box(plaster('#ffffff', 0.1), [0, 0.77, 0], [0.2, 0.22, 0.2], { emissive: [1.8, 0.85, 0.22] });
    model.lathe(
      stone,
      [0, 1, 0],
      [
        [0.001, 0],
        [0.36, 0],
        [0.38, 0.04],
        [0.24, 0.11],
        [0.1, 0.2],
        [0.05, 0.22],
        [0.08, 0.29],
        [0.001, 0.37],
      ],
      6,
      { density: 1.4 },
    );
  });
}

function build(model: Model): void {
  // One seeded generator serves the boulders, lilies, bamboo and grass in turn. An extra draw
  // shifts the values of whatever is placed after it.
  const random = createRandom(17);
  const moss = turf(['#5f7d35', '#7c9645', '#a5b765']);
  const stone = ashlar('#9c9a90', 2, 2, 0.0001);
  const flag = ashlar('#a8a59a', 2, 2, 0.0001);
  const pebbles = cobbles(['#a6a093', '#8d897e', '#c2bcad', '#77756d'], '#4c4a40', 0.08);
  const gravel = grit(['#d4ccb9', '#c2b9a5', '#e2dccb', '#ada591'], 0.025);
  const cedar = boards(['#a77c55', '#9a704b', '#b3885f'], 0.125, 2);
  const post = wood('#6f5038', 1.2);
  const bamboo = wood('#c4a866', 0.8);
  const bark = wood('#5d4c3e', 1.6);
  const wall = plaster('#e6dcc6', 1);

  // The ground in strips, pebbles around the water and the pond itself.
  const [x0, x1, z0, z1] = [-4.6, 4.6, -5.2, 5.2];
  model.sheet(
    moss,
    [x1 - x0, z1 - z0],
    [46, 52],
    (u, v) => {
      const [x, z] = [x0 + (x1 - x0) * u, z1 + (z0 - z1) * v];
      return [x, ground(x, z), z];
    },
    { density: 0.85 },
  );
  // Returns a sheet function for a ring that follows the bank, 0.24 wide in bank units. The floor
  // of -0.117 keeps the ring from following the basin down: with a lift of 0.025 its lowest point
  // is -0.092, just above the water at -0.1.
  const shore =
    (fraction: number, lift: number) =>
    (u: number, v: number): Point => {
      const a = u * Math.PI * 2;
      const radius = fraction + 0.24 * v - 0.16 * Math.sin(a * 3 + 1);
      const [x, z] = [POND.x + Math.cos(a) * POND.rx * radius, POND.z + Math.sin(a) * POND.rz * radius];
      return [x, Math.max(ground(x, z), -0.117) + lift, z];
    };
  model.sheet(pebbles, [9, 0.45], [40, 3], shore(0.9, 0.025), {});
  // The water is a plain rectangle, hidden wherever the terrain rises above -0.1. It must reach
  // past the widest bank: 1.16 times the half-axes is about 2.26 by 1.57, within the 2.4 and 1.8
  // used here. A larger POND needs a larger rectangle.
  model.quad(
    water('#1c3a34', '#7a9c8f', 0.4),
    [POND.x - 2.4, -0.1, POND.z + 1.8],
    [4.8, 0, 0],
    [0, 0, -3.6],
    { density: 1.1 },
  );
  for (let i = 0; i < 34; i++) {
    const a = (i / 34) * Math.PI * 2;
    const radius = 1.06 - 0.16 * Math.sin(a * 3 + 1) + 0.08 * random.next();
    const size = random.between(0.07, 0.24);
    const [x, z] = [POND.x + Math.cos(a) * POND.rx * radius, POND.z + Math.sin(a) * POND.rz * radius];
    rock(model, stone, [x, ground(x, z) + size * 0.2, z], [size * 1.3, size * 0.8, size], i, {
      tint: i % 3 ? [1, 1, 1] : [0.8, 0.84, 0.8],
    });
  }
  // Water lilies.
  for (let i = 0; i < 12; i++) {
    const [a, r, size] = [random.next() * 6.28, 0.15 + 0.5 * random.next(), random.between(0.08, 0.16)];
    const [x, z] = [POND.x + 0.3 + Math.cos(a) * POND.rx * r, POND.z + 0.1 + Math.sin(a) * POND.rz * r];
    // Eleven rim points 0.58 apart cover only 5.8 of the 6.28 radians, and the centre point added
    // in front of them turns the remainder into the notch of the leaf.
    const pad: Point2[] = Array.from({ length: 11 }, (_, k) => [
      Math.cos(a + 0.25 + k * 0.58) * size,
      Math.sin(a + 0.25 + k * 0.58) * size,
    ]);
    // Each pad lies 1 mm higher than the one before, from -0.088 to -0.077, so overlapping leaves
    // do not flicker against each other and all stay above the water.
    model.polygon(
      plaster('#5f8f4c', 0.8),
      [x, -0.088 + i * 0.001, z],
      [1, 0, 0],
      [0, 0, -1],
      [[0, 0], ...pad],
      [],
      { noCollision: true, density: 1.3 },
    );
    if (i % 4 === 0)
      crown(
        model,
        [x, -0.04, z],
        [0.05, 0.04, 0.05],
        22,
        { palette: ['#f3c6d6', '#fae6ea', '#e79ab8'], length: 0.07, aspect: 0.5 },
        i + 60,
      );
  }

  // Stepping stones, a gravel bed with raked lines and three rocks.
  PATH.forEach(([x, , z], i) => {
    const size = 0.34 + 0.07 * ((i * 7) % 3);
    const edge: Point2[] = Array.from({ length: 11 }, (_, k) => {
      const a = (k / 11) * Math.PI * 2;
      const r = size * (0.85 + 0.3 * fbm(Math.cos(a) * 1.2 + i * 3 + 5, Math.sin(a) * 1.2 + 5, i, 2));
      return [r * Math.cos(a) * 1.12, r * Math.sin(a) * 0.9];
    });
    model.polygon(flag, [x, 0.075, z], [1, 0, 0], [0, 0, -1], edge, [], { density: 1.3 });
    // The side of the stone, one column per outline corner. At u = 1 the index 11 wraps to corner
    // 0, which closes the ring. v = 1 meets the slab's edge at 0.075, and v = 0 is 6% wider at
    // -0.03. The slab's second axis points to -z, hence the subtraction in z.
    model.sheet(stone, [size * 6, 0.1], [11, 1], (u, v) => {
      const at = u * 11;
      const [a, b] = [edge[Math.floor(at) % 11] as Point2, edge[(Math.floor(at) + 1) % 11] as Point2];
      const t = at % 1;
      const grow = 1 + 0.06 * (1 - v);
      return [
        x + (a[0] + (b[0] - a[0]) * t) * grow,
        -0.03 + 0.105 * v,
        z - (a[1] + (b[1] - a[1]) * t) * grow,
      ];
    });
  });
  model.sheet(
    gravel,
    [2.2, 4.4],
    [11, 22],
    (u, v) => {
      const [x, z] = [-4.5 + 2.2 * u + 0.25 * Math.sin(v * 5) * u, 2.2 - 4.4 * v];
      // The two centres repeat the positions of the first two rocks in the list below, so move
      // them together.
      const distance = Math.min(Math.hypot(x + 3.6, z - 0.6), Math.hypot(x + 3.3, z + 1.3));
      // The bed is level at 0.1 unless the moss comes higher; then it rides 2 cm above it, more
      // than the 8 mm of the ripple.
      return [x, Math.max(0.1, ground(x, z) + 0.02) + 0.008 * Math.sin(distance * 40), z];
    },
    { density: 1.1 },
  );
  for (const [x, z, s, seed] of [
    [-3.6, 0.6, 0.42, 2],
    [-3.3, -1.3, 0.3, 5],
    [-3.85, -1.0, 0.2, 9],
    [3.6, 1.6, 0.5, 4],
    [3.1, 2.1, 0.28, 7],
    [2.4, -3.2, 0.55, 11],
  ] as const) {
    rock(model, stone, [x, ground(x, z) + s * 0.35, z], [s, s * 1.05, s * 0.8], seed, { density: 1.2 });
  }

  // The tea house: a deck, posts, paper screens and a deep roof at the end of the path.
  const [front, deck] = [-3.35, 0.42];
  model.box(cedar, [-0.2, deck - 0.06, front - 0.75], [4.6, 0.06, 1.9], { wear: 0.3 }, 'lrfbtu');
  model.box(flag, [-0.3, 0, front + 0.42], [0.9, 0.22, 0.45], { wear: 0.1 });
  for (const x of [-2.4, -0.9, 0.6, 2]) {
    model.box(post, [x, 0, front + 0.1], [0.12, 2.75, 0.12], { wear: 0.3 });
    model.box(post, [x, deck, front - 1.05], [0.12, 2.3, 0.12]);
  }
  const paper = plaster('#fbf3e2', 0.25);
  for (let i = 0; i < 3; i++) {
    // The middle screen is slid 0.55 to the left and set 6 cm forward so that it passes in front
    // of its neighbour. It spans -1.39 to -0.01 and the right one starts at 0.66, which leaves an
    // opening of 0.67 m into the room.
    const x = -1.65 + i * 1.5 - (i === 1 ? 0.55 : 0);
    const z = front - 1.08 + (i === 1 ? 0.06 : 0);
    model.quad(paper, [x - 0.69, deck + 0.35, z], [1.38, 0, 0], [0, 1.6, 0], { emissive: [0.8, 0.47, 0.2] });
    model.box(cedar, [x, deck, z + 0.01], [1.38, 0.35, 0.03], {}, 'ft');
    for (let k = 0; k <= 4; k++)
      model.box(
        post,
        [x - 0.69 + k * 0.345, deck, z + 0.02],
        [0.025, 1.97, 0.025],
        { noCollision: true },
        'lrf',
      );
    for (let k = 0; k <= 5; k++)
      model.box(
        post,
        [x, deck + 0.35 + k * 0.32, z + 0.02],
        [1.38, 0.022, 0.022],
        { noCollision: true },
        'ftu',
      );
  }
  // The room behind the open screen: straw mats, a low table, a hanging scroll.
  const mats = boards(['#c9bd84', '#beb27a'], 0.5, 1, 0.006);
  model.quad(mats, [-2.5, deck + 0.01, front - 1.1], [4.6, 0, 0], [0, 0, -1.1]);
  model.quad(wall, [-2.5, deck, front - 2.2], [4.6, 0, 0], [0, 2.4, 0], { tint: [0.85, 0.8, 0.74] });
  model.box(post, [0.2, deck + 0.02, front - 1.6], [0.7, 0.28, 0.45], { wear: 0.4 }, 'lrft');
  model.box(post, [-0.2, 2.68, front + 0.1], [4.8, 0.16, 0.14], {}, 'lrfbu');
  const roof = boards(['#5b5148', '#4d463f', '#665b50'], 0.1, 2, 0.006);
  // The roofs and ceiling end just behind their edge boards, or they would show through.
  model.quad(roof, [-3, 2.62, front + 0.945], [5.6, 0, 0], [0, 1.15, -2.1]);
  // The ceiling's depth runs towards +z, unlike the mats, which makes the surface face down into
  // the room.
  model.quad(cedar, [-3, 2.6, front - 2.255], [5.6, 0, 0], [0, 0, 3.2]);
  model.quad(post, [-3, 2.5, front + 0.95], [5.6, 0, 0], [0, 0.13, 0]);
  model.tube(
    bamboo,
    [
      [-3, 2.49, front + 1],
      [2.6, 2.49, front + 1],
    ],
    0.035,
    7,
    1,
  );

  // A plastered wall with a small roof on the left, a bamboo fence on the right and behind the visitor.
  model.quad(wall, [x0 + 0.1, 0, z1], [0, 0, z0 - z1], [0, 1.9, 0]);
  model.quad(roof, [x0 + 0.445, 1.82, z1], [0, 0, z0 - z1], [-0.5, 0.35, 0]);
  model.quad(post, [x0 + 0.45, 1.76, z1], [0, 0, z0 - z1], [0, 0.07, 0]);
  model.quad(post, [x0 + 0.1, 1.76, z1], [0, 0, z0 - z1], [0.35, 0, 0]);
  // 62 poles at 0.168 m cover the depth from -5.1 to about 5.15. Count and spacing are not derived
  // from z0 and z1, so a change of size has to be carried over by hand.
  for (let i = 0; i < 62; i++) {
    const z = z0 + 0.1 + i * 0.168;
    model.tube(
      bamboo,
      [
        [x1 - 0.1, -0.1, z],
        [x1 - 0.1, 1.72 + 0.05 * random.next(), z],
      ],
      0.05,
      6,
      1,
      { tint: [0.85 + 0.3 * random.next(), 0.95, 0.9], noCollision: true, density: 0.6 },
    );
  }
  for (let i = 0; i < 54; i++) {
    const x = x0 + 0.15 + i * 0.17;
    model.tube(
      bamboo,
      [
        [x, -0.1, z1 - 0.1],
        [x, 1.72 + 0.05 * random.next(), z1 - 0.1],
      ],
      0.05,
      6,
      1,
      { tint: [0.85 + 0.3 * random.next(), 0.95, 0.9], noCollision: true, density: 0.5 },
    );
  }
  for (const y of [0.4, 1.4]) {
    model.tube(
      bamboo,
      [
        [x1 - 0.17, y, z0],
        [x1 - 0.17, y, z1],
      ],
      0.035,
      6,
      1,
    );
    model.tube(
      bamboo,
      [
        [x0, y, z1 - 0.17],
        [x1, y, z1 - 0.17],
      ],
      0.035,
      6,
      1,
    );
  }

  // A red maple over the water, a pine, clipped shrubs, grasses and ferns.
  tree(model, bark, [3.35, ground(3.35, -2.2), -2.2], 3.5, 1.75, 2300, MAPLE, 3);
  tree(model, bark, [-3.5, ground(-3.5, -2.9), -2.9], 3.1, 1.3, 1300, PINE, 6);
  tree(
    model,
    bark,
    [-3.9, ground(-3.9, 3.6), 3.6],
    2.9,
    1.3,
    1000,
    { ...MAPLE, palette: ['#9fb24a', '#b9c25a', '#829a3c', '#d0b04a'] },
    8,
  );
  const shrubs: [number, number, number, boolean][] = [
    [-2.3, 2.9, 0.42, true],
    [-2.5, -2.6, 0.5, false],
    [0.9, 1.5, 0.34, true],
    [3.7, 0.3, 0.5, false],
    [1.9, 2.9, 0.55, true],
    [2.9, 3.7, 0.5, false],
    [0.9, -2.75, 0.3, true],
    [3.9, 2.8, 0.45, false],
    [-2.1, 0.2, 0.26, false],
    [0.5, 3.9, 0.4, false],
  ];
  shrubs.forEach(([x, z, s, bloom], i) => {
    const y = ground(x, z) + s * 0.35;
    // A dark core at 0.82 of the radius fills the shrub, so the gaps between the leaves show shade
    // and not the scenery behind. The leaf count below grows with the radius: 0.42 gives 218.
    rock(model, moss, [x, y, z], [s * 0.82, s * 0.62, s * 0.82], i + 30, {
      tint: [0.55, 0.62, 0.5],
      noCollision: true,
    });
    crown(model, [x, y, z], [s, s * 0.78, s], Math.round(520 * s), bloom ? AZALEA : SHRUB, i + 40);
  });
  for (let i = 0; i < 16; i++) {
    const a = i * 0.39;
    const r = 1.28 + 0.1 * (i % 3);
    const [x, z] = [POND.x + Math.cos(a) * POND.rx * r, POND.z + Math.sin(a) * POND.rz * r];
    // Leaves out tufts that would crowd the fence or stand within 0.55 m of a stone centre. The
    // check comes before the random draw, so moving the path also changes the heights of later
    // tufts.
    if (x > 4.3 || Math.min(...PATH.map((p) => Math.hypot(p[0] - x, p[2] - z))) < 0.55) continue;
    blades(
      model,
      [x, ground(x, z) - 0.02, z],
      13,
      0.34 + 0.3 * random.next(),
      0.025,
      ['#87a04a', '#6d8a3c', '#a9b565'],
      i + 80,
      0.95,
    );
  }
  lantern(model, flag, [0.35, ground(0.35, 0.9), 0.75]);
  lantern(model, flag, [-2.25, ground(-2.25, -1.5), -1.5]);
  // A hedge and trees beyond the fence hide the horizon.
  const hedge = foliage(['#86a85f', '#759853', '#9cbb70', '#668a4b'], '#2b3d22', 0.2);
  model.sheet(
    hedge,
    [46, 3.2],
    [72, 6],
    (u, v) => {
      // u goes once round an ellipse, starting behind the tea house, and the noise pulls the
      // surface inwards. The bulge also lifts the upper edge, which breaks up the outline against
      // the sky.
      const a = u * Math.PI * 2;
      const bulge = 0.9 * fbm(u * 22, v * 3, 5, 3);
      return [Math.sin(a) * (7.4 - bulge), v * 3.1 + bulge * v - 0.2, -Math.cos(a) * (7.9 - bulge)];
    },
    { density: 0.28, noCollision: true },
  );
  const beyond = { palette: ['#7f9a5c', '#6a8750', '#96ac70', '#587547'], length: 0.34, aspect: 0.6 };
  for (const [x, y, z, s, seed] of [
    [6.2, 2, -4, 1.9, 1],
    [6.4, 2.3, 0.5, 2, 2],
    [-6.4, 2.6, -1.5, 2, 3],
    [0.5, 3.4, -8, 2.4, 4],
    [-4.4, 3, -7.4, 2.1, 5],
    [5, 3, -7.6, 2.2, 6],
  ] as const) {
    crown(model, [x, y, z], [s, s * 1.1, s], 330, beyond, seed + 90);
  }
}

/**
 * The walk follows PATH at a height of 1.6 and then turns back along the left side. The lamp at z
 * = -4.9 sits between the paper screens and the back wall and supplies the light behind the
 * glowing paper, so it has to move with the tea house. Each trailer lists five camera points and
 * five targets; keep the two lists the same length.
 */
export const garden: Scene = {
  name: 'garden',
  title: 'Maple Garden',
  mapID: '2a76e5b8-91c4-4f3a-8d27-60b1f4a9d804',
  exposure: 0.52,
  lighting: {
    rays: 96,
    sky: {
      top: scale(colour('#5f9ad6'), 1.9),
      horizon: scale(colour('#e9e4d8'), 1.5),
      ground: colour('#7c8458'),
      cloud: [2.4, 2.3, 2.15],
      clouds: 0.4,
      sun: [0.52, 0.62, 0.59],
      sunlight: [4.4, 3.5, 2.3],
    },
    lamps: [{ at: [-0.2, 1.7, -4.9], light: [1.6, 1, 0.45], size: 0.3 }],
  },
  build,
  start: { position: [-0.5, 1.6, 3.9], target: [0.4, 0.9, -2] },
  walk: [...PATH.map(([x, , z]): Point => [x, 1.6, z]), [-1.6, 1.6, -1.4], [-1.7, 1.6, 1.2]],
  anchors: [
    { position: [-0.5, 1.6, 3.9], target: [0.4, 0.9, -2] },
    { position: [-0.9, 1.6, -1.9], target: [2, 0.2, 0.2] },
    { position: [-1.1, 1.6, 1.4], target: [3, 1.2, -2.2] },
  ],
  trailers: {
    'garden-path': {
      path: [
        [-0.5, 1.65, 4.3],
        [-0.65, 1.5, 3.1],
        [-0.8, 1.35, 1.9],
        [-1.1, 1.3, 0.6],
        [-1.1, 1.4, -0.7],
      ],
      targets: [
        [0.6, 1, -0.5],
        [0.7, 0.9, -1.4],
        [0.5, 0.9, -2.4],
        [0.1, 1, -3.4],
        [-0.2, 1.25, -5],
      ],
    },
    'garden-pond': {
      path: [
        [2.7, 0.75, 2.1],
        [2.1, 0.6, 1.3],
        [1.7, 0.5, 0.5],
        [1.3, 0.5, -0.3],
        [0.9, 0.6, -1],
      ],
      targets: [
        [1.4, 0.6, -2.4],
        [1.1, 0.6, -2.8],
        [0.8, 0.7, -3.4],
        [0.3, 0.9, -4],
        [-0.2, 1.2, -5],
      ],
    },
    'garden-tea-house': {
      path: [
        [1.35, 1.7, -4.3],
        [1.3, 1.65, -3.7],
        [1.2, 1.55, -3.1],
        [1, 1.4, -2.6],
        [0.6, 1.25, -2.3],
      ],
      targets: [
        [1.2, 0.7, -1.4],
        [1.1, 0.6, -0.7],
        [1, 0.6, 0],
        [0.8, 0.7, 0.8],
        [0.4, 0.8, 1.6],
      ],
    },
    'garden-maple': {
      path: [
        [-1.9, 1.25, 2.5],
        [-1.6, 1.3, 1.9],
        [-1.2, 1.4, 1.4],
        [-0.7, 1.5, 1.1],
        [-0.2, 1.6, 1],
      ],
      targets: [
        [2.2, 1.1, -1.4],
        [2.4, 1.2, -1.6],
        [2.6, 1.3, -1.8],
        [2.8, 1.45, -2],
        [3, 1.6, -2.1],
      ],
    },
    'garden-lantern': {
      path: [
        [-0.9, 1, 2.5],
        [-0.7, 0.95, 2.1],
        [-0.35, 0.95, 1.85],
        [0.1, 1, 1.8],
        [0.6, 1.1, 1.95],
      ],
      targets: [
        [0.5, 0.9, 0.2],
        [0.5, 0.9, 0.2],
        [0.45, 0.9, 0.1],
        [0.4, 0.9, 0],
        [0.35, 0.95, -0.1],
      ],
      filter: 'saturate(1.15) brightness(0.92)',
    },
  },
};
