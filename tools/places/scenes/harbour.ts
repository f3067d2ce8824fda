/*
 * Models a quay at evening and exports it as a scene: a row of houses on one side, water with
 * boats on the other, and a lighthouse and hills in the distance. build hangs the layout on EDGE,
 * WATER and WALL. house draws its facade at the origin, and build turns it into the street and
 * moves along z by each width. Lit panes and bulbs are emissive surfaces, while the scene's own
 * list of lamps repeats the positions of some of them by hand, so the two must be edited together.
 */
import type { Model, Point, Point2 } from '../build/Model';
import { ashlar, boards, cobbles, metal, pantiles, plaster, wood } from '../build/materials';
import { clamp, fbm, hash, noise, smoothstep } from '../build/noise';
import type { Scene } from '../build/Scene';
import { blend, colour, procedural, type Surface, scale } from '../build/Surface';
import { boat } from './boat';
import { ball, crown, pot } from './plants';

const FLOWERS = {
  palette: ['#5c8a3f', '#477334', '#77a04c'],
  length: 0.07,
  aspect: 0.6,
  blossom: '#e0523f',
  blossomFraction: 0.5,
};
/**
 * Two x positions and a height: the water side of the quay, the water level, and the line of the
 * house fronts. The street lies at height 0 between the two x values.
 */
const [EDGE, WATER, WALL] = [1.5, -1.05, -3.3];

/** Evening water: dark in the troughs, gold where the waves face the sun. */
const sea = procedural([0.16, 0.17, 0.2], (x, y) => {
  // A slow noise shifts the two larger layers so that the waves bend. y is scaled roughly three to
  // four times as much as x, which stretches the crests along x. The weights 0.55, 0.3 and 0.15
  // add up to 1, so wave keeps the range of noise that the thresholds below rely on.
  const bend = fbm(x * 0.25, y * 0.25, 4, 3) * 3;
  const wave =
    0.55 * noise(x * 0.9 + bend, y * 3.4, 2) +
    0.3 * noise(x * 2.4, y * 8 + bend, 6) +
    0.15 * noise(x * 6, y * 17, 9);
  const [depth, body, light, gold] = ['#123440', '#2d6270', '#c98f8a', '#ffd9a0'].map(colour) as [
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
  ];
  // At a wave of 0.6 the first step has reached the full body colour, the pink is mixed in at
  // about 22% and the gold has not begun; gold starts at 0.66 and tops out at 55%.
  const c = blend(blend(depth, body, smoothstep(0.25, 0.5, wave)), light, smoothstep(0.48, 0.74, wave) * 0.5);
  return blend(c, gold, smoothstep(0.66, 0.78, wave) * 0.55);
});

/**
 * Size and hex colours of one facade. The optional pair of awning colours also decides the ground
 * floor: with it the house gets a shop window, without it an ordinary shuttered one.
 */
interface House {
  width: number;
  height: number;
  hex: string;
  shutter: string;
  awning?: [string, string];
}

/** A narrow facade that faces +z, with its lower left corner at the origin. */
function house(model: Model, { width, height, hex, shutter, awning }: House, seed: number): void {
  const wall = plaster(hex, 1.4);
  const trim = plaster('#efe6d4', 0.6);
  const leaf = boards([shutter], 0.1, 2);
  const dark = plaster('#3b3a3c', 0.4);
  const [doorX, doorW, doorH] = [width * 0.28, 0.95, 2.2];
  // Each entry is centre x, bottom edge, width and height. Upper rows start at 3 and repeat every
  // 2.1 while they stay below height - 1.2: a house of 5.4 gets one row, one of 6.9 gets rows at 3
  // and 5.1.
  const windows: [number, number, number, number][] = [];
  if (!awning) windows.push([width * 0.68, 0.95, 0.8, 1.15]);
  for (let y = 3; y < height - 1.2; y += 2.1)
    for (const x of [0.27, 0.73]) windows.push([width * x, y, 0.75, 1.25]);
  const box = (x: number, y: number, w: number, h: number): Point2[] => [
    [x - w / 2, y],
    [x + w / 2, y],
    [x + w / 2, y + h],
    [x - w / 2, y + h],
  ];
  // The shop opening is kept out of windows so that it gets no shutters or flower box. The call to
  // hole under the awning repeats these four numbers and has to match them.
  const shop: Point2[][] = awning ? [box(width * 0.7, 0.75, 1.35, 1.5)] : [];
  // The wall is one polygon with the openings cut out. The door's hole begins at 0.001 and not at
  // 0, which keeps it inside the outline and off the wall's bottom edge.
  model.polygon(
    wall,
    [0, 0, 0],
    [1, 0, 0],
    [0, 1, 0],
    [
      [0, 0],
      [width, 0],
      [width, height],
      [0, height],
    ],
    [box(doorX, 0.001, doorW, doorH), ...windows.map(([x, y, w, h]) => box(x, y, w, h)), ...shop],
  );
  const hole = (x: number, y: number, w: number, h: number, lit: boolean) => {
    const depth = 0.16;
    model.quad(trim, [x - w / 2, y, 0], [0, 0, -depth], [0, h, 0]);
    model.quad(trim, [x + w / 2, y, -depth], [0, 0, depth], [0, h, 0]);
    model.quad(trim, [x - w / 2, y + h, 0], [0, 0, -depth], [w, 0, 0]);
    model.quad(
      lit ? plaster('#ffe3ae', 0.6) : dark,
      [x - w / 2, y, -depth],
      [w, 0, 0],
      [0, h, 0],
      lit ? { emissive: [1, 0.56, 0.2] } : { tint: [0.6, 0.8, 1] },
    );
    for (const i of [0, 1, 2])
      model.box(
        trim,
        [x + ((i - 1) * (w - 0.05)) / 2, y, -depth + 0.02],
        [0.05, h, 0.04],
        { noCollision: true },
        'lrf',
      );
    // The crossbars sit 6 mm deeper than the uprights, so their faces do not lie in one plane
    // where they cross.
    for (const i of [0, 1, 2, 3])
      model.box(
        trim,
        [x, y + (i * (h - 0.05)) / 3, -depth + 0.014],
        [w, 0.045, 0.04],
        { noCollision: true },
        'ftu',
      );
    for (const [at, size] of [
      [y + h - 0.006, 0.1],
      [y - 0.074, 0.08],
    ] as const)
      model.box(trim, [x, at, 0.03], [w + 0.22, size, 0.08], { wear: 0.1 }, 'lrftu');
  };
  windows.forEach(([x, y, w, h], i) => {
    // The choice comes from a hash of the window and the house's seed, not from a running
    // generator, so adding a house leaves the others unchanged. The last argument differs from the
    // one for the flower boxes below, which separates the two choices.
    hole(x, y, w, h, hash(i, seed, 2) < 0.45);
    // Shutters of neighbouring windows may overlap, so offset every other pair to avoid z-fighting.
    for (const side of [-1, 1])
      model.box(
        leaf,
        [x + side * (w * 0.75 + 0.02), y, 0.025 + (i % 2) * 0.006],
        [w * 0.48, h, 0.04],
        { rotateGrain: true, wear: 0.6 },
        'lrftu',
      );
    if (hash(i, seed, 4) < 0.75) {
      model.box(plaster('#a6583a', 0.9), [x, y - 0.02, 0.17], [w + 0.05, 0.16, 0.18], {}, 'lrfu');
      crown(
        model,
        [x, y + 0.2, 0.18],
        [w * 0.52, 0.17, 0.15],
        100,
        { ...FLOWERS, blossom: ['#e0523f', '#f3c9d2', '#f2b134'][(seed + i) % 3] as string },
        seed * 9 + i,
      );
    }
  });
  if (awning) {
    hole(width * 0.7, 0.75, 1.35, 1.5, true);
    const [a, b] = awning.map(colour) as [ReturnType<typeof colour>, ReturnType<typeof colour>];
    // Stripes 0.19 m wide along x. The slope and the valance begin at the same x with the same
    // offset, so their stripes line up at the front edge.
    const stripes = procedural(blend(a, b, 0.5), (x) => (Math.floor(x / 0.19) % 2 ? a : b));
    model.quad(stripes, [0.1, 2.35, 1.1], [width - 0.2, 0, 0], [0, 0.5, -1.08], { offset: [0, 0] });
    model.quad(stripes, [width - 0.1, 2.35, 1.1], [0.2 - width, 0, 0], [0, 0.5, -1.08], {
      offset: [0, 0],
      tint: [0.75, 0.7, 0.65],
    });
    model.quad(stripes, [0.1, 2.17, 1.1], [width - 0.2, 0, 0], [0, 0.18, 0], { offset: [0, 0] });
    for (const x of [0.12, width - 0.12])
      model.tube(
        dark,
        [
          [x, 2.3, 0],
          [x, 2.33, 1.08],
        ],
        0.014,
        5,
        1,
        { noCollision: true },
      );
  }
  // The door with its step and lintel.
  model.quad(trim, [doorX - doorW / 2, 0, 0], [0, 0, -0.16], [0, doorH, 0]);
  model.quad(trim, [doorX + doorW / 2, 0, -0.16], [0, 0, 0.16], [0, doorH, 0]);
  model.quad(leaf, [doorX - doorW / 2, 0, -0.16], [doorW, 0, 0], [0, doorH, 0], { rotateGrain: true });
  model.box(leaf, [doorX, 0.25, -0.14], [doorW * 0.6, 0.7, 0.03], { wear: 0.6 }, 'lrftu');
  model.box(leaf, [doorX, 1.15, -0.14], [doorW * 0.6, 0.8, 0.03], { wear: 0.6 }, 'lrftu');
  model.box(trim, [doorX, doorH - 0.006, 0.03], [doorW + 0.26, 0.13, 0.08], {}, 'lrftu');
  model.box(ashlar('#b8a68d', 0.25, 0.5), [doorX, 0, 0.17], [doorW + 0.3, 0.12, 0.34], { wear: 0.2 }, 'lrft');
  const roof = pantiles(['#b4583a', '#c4683f', '#a34d33', '#cf7d55']);
  // The roof is 2 cm wider than the wall on both sides, which covers the joint to the neighbour,
  // and its eave hangs 0.32 out. It is a single slope that rises away from the street, with
  // nothing modelled behind it.
  model.quad(roof, [-0.02, height - 0.06, 0.32], [width + 0.04, 0, 0], [0, 0.9, -1.5], {
    offset: [0, 0],
    density: 0.6,
  });
  model.quad(trim, [0, height - 0.1, 0], [width, 0, 0], [0, 0.02, 0.32], { tint: [0.7, 0.7, 0.7] });
}

/**
 * Stacks post, glowing glass and cap at x and z. The glass spans 2.64 to 2.93; the scene's light
 * at 2.78 sits inside it and has to be moved separately.
 */
function lamp(model: Model, iron: Surface, x: number, z: number): void {
  model.lathe(
    iron,
    [x, 0, z],
    [
      [0.15, 0],
      [0.15, 0.1],
      [0.08, 0.2],
      [0.05, 0.5],
      [0.04, 2.5],
      [0.07, 2.55],
      [0.03, 2.62],
    ],
    10,
  );
  model.lathe(
    plaster('#ffffff', 0.1),
    [x, 2.64, z],
    [
      [0.08, 0],
      [0.13, 0.28],
      [0.001, 0.29],
    ],
    6,
    { emissive: [1.9, 0.95, 0.25] },
  );
  model.lathe(
    iron,
    [x, 2.92, z],
    [
      [0.18, 0],
      [0.06, 0.12],
      [0.02, 0.2],
      [0.001, 0.26],
    ],
    6,
  );
}

function build(model: Model): void {
  const paving = cobbles(['#958a80', '#a1968a', '#8a8077', '#a89c8e'], '#6a5f54', 0.1, 0.8);
  const granite = ashlar('#b3aaa0', 0.5, 1, 0.012);
  const quay = ashlar('#8f8a80', 0.4, 0.8, 0.02);
  const iron = metal('#2e3234', 0.35);
  const crate = boards(['#c39a66', '#b58a58', '#cfa874'], 0.1, 1, 0.008);
  const oak = wood('#7d5c3f', 1.3);
  const rope = plaster('#d0b98e', 1);
  const white = boards(['#efe9dc', '#e6dfd0'], 0.125, 2);
  const [near, far] = [6, -11];

  model.quad(paving, [WALL, 0, near], [EDGE - 0.5 - WALL, 0, 0], [0, 0, far - near], { density: 1.05 });
  model.quad(granite, [EDGE - 0.5, 0.03, near], [0.5, 0, 0], [0, 0, far - near], { rotateGrain: true });
  model.quad(granite, [EDGE - 0.5, 0, far], [0, 0, near - far], [0, 0.03, 0]);
  // Starting 0.3 below the water and rising 0.33 - WATER, the face ends at 0.03 whatever the water
  // level, flush with the top of the granite edge.
  model.quad(quay, [EDGE, WATER - 0.3, near], [0, 0, far - near], [0, 0.33 - WATER, 0], {
    tint: [0.85, 0.95, 0.9],
  });
  model.quad(sea, [EDGE, WATER, near + 12], [9, 0, 0], [0, 0, far - near - 12], {
    offset: [0, 0],
    density: 0.75,
  });
  // This sheet lies 2 mm below the near water, and the one behind the quay 4 mm below it, so the
  // three never share a plane. They meet along x = 10.5 and z = -11.
  model.quad(sea, [EDGE + 9, WATER - 0.002, 24], [70, 0, 0], [0, 0, -100], {
    offset: [9, -18],
    density: 0.11,
  });
  model.quad(sea, [-30, WATER - 0.004, far], [39 + EDGE, 0, 0], [0, 0, -65], {
    offset: [3, 31],
    density: 0.13,
  });
  model.quad(quay, [EDGE, WATER - 0.3, far], [-6, 0, 0], [0, 0.33 - WATER, 0]);

  // The row of houses; the street bends away behind the last.
  const row: House[] = [
    { width: 3.3, height: 5.4, hex: '#e0a24f', shutter: '#3d6f63' },
    { width: 3.5, height: 6.9, hex: '#cf7660', shutter: '#e9dfcb', awning: ['#f1e8d6', '#b8443a'] },
    { width: 3, height: 5.2, hex: '#e9d9b4', shutter: '#35617d' },
    { width: 3.4, height: 7, hex: '#7fa8a3', shutter: '#f0e6d2' },
    { width: 3.2, height: 5.6, hex: '#dfa6a0', shutter: '#6a4a3a' },
  ];
  // Running z of the next house's corner. The quarter turn makes a facade's local x run towards
  // -z, so the houses start at 6, 2.7, -0.8, -3.8 and -7.2, and the row ends at -10.4.
  let z = near;
  row.forEach((front, i) => {
    model.group([WALL, 0, z], Math.PI / 2, () => house(model, front, i + 1));
    const next = row[i + 1];
    // Add the exposed side wall where neighbouring houses differ in height.
    if (next && next.height < front.height)
      model.quad(
        plaster(front.hex, 1.4),
        [WALL - 2, next.height - 0.3, z - front.width],
        [2, 0, 0],
        [0, front.height - next.height + 0.3, 0],
        { density: 0.5 },
      );
    // The patch takes the colour of the taller house and starts 0.3 below the lower height so that
    // no slit shows. Between houses of 5.4 and 6.9 it runs from 5.1 up to 6.9.
    if (next && next.height > front.height)
      model.quad(
        plaster(next.hex, 1.4),
        [WALL - 2, front.height - 0.3, z - front.width],
        [2, 0, 0],
        [0, next.height - front.height + 0.3, 0],
        { density: 0.5 },
      );
    z -= front.width;
  });
  // z has now passed the whole row, so this closes its far end. Colour and height are copied from
  // the last entry of row and must follow it.
  model.quad(plaster('#dfa6a0', 1.3), [WALL, 0, z], [-4, 0, 0], [0, 5.6, 0], { density: 0.4 });
  // One house closes off the street behind the initial camera.
  const last: House = { width: EDGE - 0.55 - WALL, height: 6.4, hex: '#dcc39a', shutter: '#7c4238' };
  model.group([EDGE - 0.55, 0, near], Math.PI, () => house(model, last, 9));
  model.quad(plaster(last.hex, 1.4), [EDGE - 0.55, 0, near + 4], [0, 0, -4], [0, last.height, 0], {
    density: 0.5,
  });

  // Boats at the quay: two small ones and a fishing boat with its cabin and mast.
  const blue = boards(['#2f6f93', '#2a6588'], 0.125);
  const red = boards(['#b5432f', '#a93c2a'], 0.125);
  // The origin lies below the water level, so the hull sits in the water and not on it. The
  // mooring lines further down end at fixed points, so a moved boat leaves its rope behind.
  model.group(
    [EDGE + 0.95, WATER - 0.14, 0.6],
    0.08,
    () => boat(model, [blue, blue, white], crate, oak, 3.6),
    1.05,
  );
  model.group(
    [EDGE + 2.6, WATER - 0.14, 2.2],
    -0.25,
    () => boat(model, [white, white, red], crate, oak, 3.4),
    1.05,
  );
  model.group(
    [EDGE + 2.1, WATER - 0.35, -5],
    0.05,
    () => {
      boat(model, [red, white, white], crate, oak, 3.5, false);
      model.box(crate, [0, 0.42, 0.1], [0.95, 0.03, 2.4], {}, 'lrfbt');
      model.box(white, [0, 0.45, -0.35], [0.62, 0.62, 0.7], { wear: 0.2 });
      // Side windows 5 mm outside the cabin wall. Start and direction swap with the side so that
      // both cover the same length yet face outwards.
      for (const side of [-1, 1])
        model.quad(
          plaster('#31474f', 0.3),
          [side * 0.315, 0.78, side > 0 ? -0.1 : -0.6],
          [0, 0, side > 0 ? -0.5 : 0.5],
          [0, 0.2, 0],
        );
      model.quad(plaster('#31474f', 0.3), [-0.22, 0.78, 0.005], [0.44, 0, 0], [0, 0.2, 0]);
      model.box(red, [0, 1.07, -0.35], [0.76, 0.04, 0.84], {}, 'lrfbtu');
      model.tube(
        oak,
        [
          [0, 0.4, 0.25],
          [0, 2.5, 0.25],
        ],
        0.024,
        7,
        1,
      );
      model.tube(
        oak,
        [
          [0, 0.95, 0.25],
          [0, 1.15, 1.15],
        ],
        0.016,
        6,
        1,
      );
      for (const to of [
        [0, 0.62, -1.6],
        [0.52, 0.55, 0.9],
        [-0.52, 0.55, 0.9],
      ] as Point[])
        model.tube(iron, [[0, 2.45, 0.25], to], 0.004, 3, 1, { noCollision: true });
    },
    2.1,
  );

  // Bollards with mooring lines, a ladder, rings.
  for (const [at, to] of [
    [1.6, [EDGE + 0.75, WATER + 0.5, 2.1]],
    [-0.9, [EDGE + 0.95, WATER + 0.75, -1.2]],
    [-3.2, [EDGE + 1.3, WATER + 1, -2]],
    [4, [EDGE + 2.2, WATER + 0.5, 3.7]],
  ] as [number, Point][]) {
    model.lathe(
      iron,
      [EDGE - 0.28, 0.03, at],
      [
        [0.15, 0],
        [0.13, 0.05],
        [0.1, 0.12],
        [0.1, 0.28],
        [0.17, 0.34],
        [0.17, 0.4],
        [0.001, 0.45],
      ],
      16,
      { density: 1.3 },
    );
    // 18 steps of 0.7 radians make two turns round the neck of the bollard, rising from 0.15 to
    // about 0.26. The radius of 0.125 keeps the rope just outside the iron at 0.1.
    const loop = Array.from(
      { length: 19 },
      (_, i): Point => [
        EDGE - 0.28 + 0.125 * Math.cos(i * 0.7),
        0.15 + i * 0.006,
        at + 0.125 * Math.sin(i * 0.7),
      ],
    );
    model.tube(rope, loop, 0.014, 5, 30);
    const start: Point = [EDGE - 0.16, 0.2, at];
    const middle: Point = [
      (start[0] + to[0]) / 2 + 0.1,
      (start[1] + to[1]) / 2 - 0.22,
      (start[2] + to[2]) / 2,
    ];
    // The second point carries the rope over the quay just past its edge; without it the curve
    // would cut through the stone on its way down to the sagging middle.
    model.tube(rope, [start, [EDGE + 0.03, 0.07, at + (to[2] - at) * 0.08], middle, to], 0.013, 5, 12);
  }
  for (const side of [-0.2, 0.2])
    model.tube(
      iron,
      [
        [EDGE + 0.06, 0.3, 3 + side],
        [EDGE + 0.06, WATER - 0.2, 3 + side],
      ],
      0.018,
      6,
      1,
    );
  for (let y = WATER; y < 0.1; y += 0.27)
    model.tube(
      iron,
      [
        [EDGE + 0.06, y, 2.8],
        [EDGE + 0.06, y, 3.2],
      ],
      0.014,
      5,
      1,
    );

  // Cargo: crates of lemons and fish, a heap of nets with floats, barrels.
  const catches: [number, number, number, string][] = [
    [-0.55, -2.2, 0.2, 'lemons'],
    [-0.6, -2.95, -0.1, 'fish'],
    [-1.15, -2.55, 0.5, 'lemons'],
  ];
  catches.forEach(([x, at, yaw, kind], i) => {
    model.group([x, 0, at], yaw, () => {
      const height = i === 1 ? 0.62 : 0.3;
      model.box(crate, [0, 0, 0], [0.62, height, 0.42], { wear: 0.5, density: 1.2 }, 'lrfb');
      model.quad(oak, [-0.29, height - 0.1, 0.19], [0.58, 0, 0], [0, 0, -0.38]);
      for (let k = 0; k < 18; k++) {
        // A grid of six columns and three rows: k = 7 is column 1, row 1, at [-0.144, 0]. Lemons
        // use all 18 places; fish use only the first six, one per column, since each one spans
        // most of the crate's depth.
        const [px, pz] = [-0.24 + (k % 6) * 0.096, -0.12 + Math.floor(k / 6) * 0.12];
        if (kind === 'lemons') {
          ball(
            model,
            plaster(k % 4 ? '#f0c23c' : '#e8a63a', 0.5),
            [px, height - 0.09 + 0.02 * hash(k, i), pz],
            0.046,
            0.11,
            { density: 1.3 },
          );
        } else if (k < 6) {
          // The width follows a sine, widest near v = 0.44 and down to about a quarter at the last
          // row before the end. Beyond v = 0.9 it jumps to 0.75, which opens the tail fin.
          model.sheet(
            metal('#a9bcc4', 0),
            [0.09, 0.32],
            [2, 7],
            (u, v) => [
              px + (u - 0.5) * 0.09 * (v > 0.9 ? 0.75 : Math.sin(Math.PI * (0.06 + v))),
              height - 0.08 + 0.03 * Math.sin(Math.PI * u),
              0.16 - v * 0.32,
            ],
            { noCollision: true, density: 1.5 },
          );
        }
      }
    });
  });
  const net = procedural([0.16, 0.25, 0.22], (x, y) => {
    // Two families of diagonal cords, bright within 0.12 of the middle of a cell. The added 40
    // keeps x - y positive: a negative remainder in JavaScript would never come near 0.5, and the
    // cords would vanish there.
    const knot = Math.min(Math.abs((((x + y) * 16) % 1) - 0.5), Math.abs((((x - y + 40) * 16) % 1) - 0.5));
    return scale(colour('#4f8a78'), knot < 0.12 ? 1.5 : 0.3 + 0.4 * noise(x * 9, y * 9));
  });
  model.sheet(net, [1.7, 1.5], [16, 14], (u, v) => {
    const r = Math.hypot(u - 0.5, v - 0.5) * 2;
    // Corners of the sheet have an r of up to 1.41. Without the clamp the fractional power of a
    // negative number would be NaN; with it they lie flat at 0.02.
    const rise = Math.max(0, 1 - r) ** 0.7;
    return [
      -0.2 + (u - 0.5) * 1.35,
      0.02 + rise * (0.25 + 0.28 * fbm(u * 4, v * 4, 5, 3)),
      3.1 - (v - 0.5) * 1.1,
    ];
  });
  for (let i = 0; i < 9; i++) {
    const [x, at] = [-0.55 + 0.09 * i, 3.3 + 0.13 * Math.sin(i * 2)];
    model.lathe(
      plaster(i % 2 ? '#e2793a' : '#efe3c8', 0.6),
      [x, 0.17 + 0.1 * Math.sin((i / 8) * 3.1), at],
      [
        [0.001, 0],
        [0.045, 0.02],
        [0.045, 0.07],
        [0.001, 0.09],
      ],
      10,
      { noCollision: true, density: 1.3 },
    );
  }
  for (const [x, at] of [
    [-2.75, 2.3],
    [-2.95, 1.7],
    [-2.7, -6.4],
  ] as const) {
    const staves = boards(['#8a6544', '#7c5a3b'], 0.1, 2);
    model.lathe(
      staves,
      [x, 0, at],
      [
        [0.25, 0],
        [0.3, 0.2],
        [0.32, 0.42],
        [0.3, 0.64],
        [0.25, 0.84],
        [0.23, 0.84],
        [0.23, 0.79],
      ],
      18,
      { rotateGrain: true },
    );
    // The lid sits 5 cm below the rim, and its radius of 0.235 exceeds the inner 0.23, so no gap
    // shows round it.
    model.disc(staves, [x, 0.79, at], 0.235, 16);
    for (const [y, r] of [
      [0.16, 0.297],
      [0.6, 0.312],
    ] as const)
      model.lathe(
        iron,
        [x, y, at],
        [
          [r, 0],
          [r + 0.004, 0.05],
        ],
        18,
      );
  }
  // A small table by the café with two chairs, pots at the doors, a rowing oar against the wall.
  const paint = metal('#3f6f6a', 0.1);
  model.group([-2.25, 0, 0.2], 0, () => {
    model.lathe(
      paint,
      [0, 0, 0],
      [
        [0.2, 0],
        [0.18, 0.02],
        [0.02, 0.05],
        [0.02, 0.7],
      ],
      12,
    );
    model.lathe(
      plaster('#efe9dc', 0.4),
      [0, 0.7, 0],
      [
        [0.001, 0],
        [0.31, 0],
        [0.31, 0.025],
        [0.001, 0.026],
      ],
      22,
      { wear: 0.3 },
    );
    pot(model, plaster('#3d7f86', 0.6), [0.02, 0.726, -0.05], 0.05, 0.08);
    crown(model, [0.02, 0.86, -0.05], [0.08, 0.07, 0.08], 40, { ...FLOWERS, length: 0.05 }, 33);
    for (const yaw of [0.5, 3.4]) {
      model.group([0, 0, 0], yaw, () => {
        model.lathe(
          boards(['#c39a66'], 0.05),
          [0, 0.45, 0.62],
          [
            [0.001, 0],
            [0.19, 0],
            [0.19, 0.025],
            [0.001, 0.026],
          ],
          16,
        );
        for (const [x, at] of [
          [-0.14, 0.48],
          [0.14, 0.48],
          [-0.15, 0.78],
          [0.15, 0.78],
        ] as const) {
          model.tube(
            paint,
            [
              [x, 0, at],
              [x * 0.9, 0.46, at > 0.6 ? 0.74 : 0.52],
            ],
            0.011,
            5,
            1,
          );
        }
        model.tube(
          paint,
          [
            [-0.15, 0.45, 0.76],
            [-0.15, 0.82, 0.83],
            [0, 0.92, 0.85],
            [0.15, 0.82, 0.83],
            [0.15, 0.45, 0.76],
          ],
          0.011,
          5,
          18,
        );
      });
    }
  });
  for (const [x, at, r, seed] of [
    [-3, 3.9, 0.2, 1],
    [-2.95, -3.1, 0.22, 2],
    [-3, -8, 0.2, 3],
  ] as const) {
    pot(model, plaster('#b9633c', 1.2), [x, 0, at], r, 0.36);
    crown(model, [x, 0.58, at], [0.3, 0.3, 0.3], 240, FLOWERS, seed + 50);
  }

  // Lamps along the edge, with a string of bulbs to the houses.
  for (const at of [-0.1, -6.2]) lamp(model, iron, 0.75, at);
  for (const [a, b] of [
    [
      [0.75, 2.75, -0.1],
      [WALL + 0.05, 3, 2.6],
    ],
    [
      [0.75, 2.75, -0.1],
      [WALL + 0.05, 3.1, -3.4],
    ],
    [
      [0.75, 2.75, -6.2],
      [WALL + 0.05, 3.1, -3.4],
    ],
  ] as [Point, Point][]) {
    // A point on the cable: a straight line minus a sine that is 0 at both ends and 0.55 in the
    // middle. The first cable hangs at 2.325 halfway, close to the scene's lamp at 2.3.
    const at = (t: number): Point => [
      a[0] + (b[0] - a[0]) * t,
      a[1] + (b[1] - a[1]) * t - 0.55 * Math.sin(Math.PI * t),
      a[2] + (b[2] - a[2]) * t,
    ];
    model.tube(
      iron,
      Array.from({ length: 9 }, (_, i) => at(i / 8)),
      0.006,
      3,
      14,
      { noCollision: true },
    );
    // The ends t = 0 and t = 1 are left out, so no bulb sits in the lamp or the wall. The drop of
    // 0.085 puts the top of a bulb 5 mm under the cable.
    for (let i = 1; i < 12; i++) {
      const [x, y, bulbZ] = at(i / 12);
      model.lathe(
        plaster('#ffffff', 0.1),
        [x, y - 0.085, bulbZ],
        [
          [0.001, 0],
          [0.03, 0.025],
          [0.03, 0.05],
          [0.01, 0.08],
        ],
        7,
        { emissive: [1.9, 0.95, 0.25], noCollision: true },
      );
    }
  }

  // The backdrop: the breakwater with its lighthouse, and hills.
  const [mx, mz] = [13, -24];
  model.box(quay, [mx + 5, WATER - 0.2, mz], [20, 1.5, 2.2], { density: 0.2 }, 'lft');
  model.lathe(
    procedural([0.6, 0.4, 0.35], (_, y) =>
      Math.floor(y / 1.05) % 2 ? colour('#c8503c') : colour('#f3ece0'),
    ),
    [mx - 3.6, 0.3, mz],
    [
      [0.95, 0],
      [0.62, 5.2],
      [0.85, 5.25],
      [0.85, 5.4],
    ],
    16,
    { offset: [0, 0], density: 0.35 },
  );
  // The light and its roof repeat the heights below them: base 0.3 plus a tower of 5.4 gives 5.7,
  // and 0.9 more gives 6.6. A taller tower needs both raised.
  model.lathe(
    plaster('#ffffff', 0.1),
    [mx - 3.6, 5.7, mz],
    [
      [0.45, 0],
      [0.45, 0.9],
    ],
    10,
    { emissive: [2, 1.5, 0.8], density: 0.4 },
  );
  model.lathe(
    plaster('#b8443a', 0.5),
    [mx - 3.6, 6.6, mz],
    [
      [0.65, 0],
      [0.05, 0.7],
    ],
    10,
    { density: 0.4 },
  );
  for (const [depth, tone, height, seed] of [
    [-70, '#9a8f9b', 9, 3],
    [-60, '#6d7388', 5, 8],
  ] as const) {
    // Points 4 apart from x = -60 to 100. The step with falling edges is 1 up to index 26 and then
    // drops, so the hills sink towards the sea from x = 44 on.
    const ridge: Point2[] = Array.from({ length: 41 }, (_, i) => [
      -60 + i * 4,
      height * (0.25 + fbm(i * 0.22 + seed, seed, seed, 4)) * smoothstep(41, 26, i),
    ]);
    // The outline runs along the bottom from left to right, so the ridge is reversed to come back
    // from right to left; otherwise the polygon would cross itself. The emissive share of their
    // own tone keeps the hills from going black where no sun reaches them.
    model.polygon(
      plaster(tone, 0.5),
      [0, WATER, depth],
      [1, 0, 0],
      [0, 1, 0],
      [[-60, -0.5], [100, -0.5], ...ridge.reverse()],
      [],
      { density: 0.08, emissive: scale(colour(tone), clamp(0.5)), noCollision: true },
    );
  }
}

/**
 * The first two lamps repeat the x and z of the street lamps in build. The other two stand near
 * the middle of the first two strings and supply light for their bulbs, so changing a cable means
 * moving its lamp as well. Each trailer has five camera points and five targets; keep both lists
 * the same length.
 */
export const harbour: Scene = {
  name: 'harbour',
  title: 'Harbour Corner',
  mapID: 'e5c83b19-0a6d-47e2-b3f4-1d7c92a85c06',
  exposure: 0.6,
  lighting: {
    rays: 80,
    sky: {
      top: scale(colour('#6b9be0'), 1.35),
      horizon: scale(colour('#ffb574'), 2),
      ground: colour('#4f5a68'),
      cloud: [2.3, 1.35, 1.05],
      clouds: 0.32,
      sun: [0.77, 0.3, -0.56],
      sunlight: [4.8, 2.9, 1.4],
    },
    lamps: [
      ...[-0.1, -6.2].map((z) => ({
        at: [0.75, 2.78, z] as Point,
        light: [1.5, 0.9, 0.4] as const,
        size: 0.25,
      })),
      { at: [-1.2, 2.3, 1.2], light: [0.6, 0.36, 0.16], size: 0.5 },
      { at: [-1.2, 2.3, -1.8], light: [0.6, 0.36, 0.16], size: 0.5 },
    ],
  },
  build,
  start: { position: [-0.6, 1.6, 4.8], target: [0.2, 1.1, -4] },
  walk: [
    [-0.6, 1.6, 4.8],
    [-1.4, 1.6, 3],
    [-1, 1.6, 1.2],
    [-0.3, 1.6, -0.8],
    [-1.6, 1.6, -2],
    [-1.4, 1.6, -4],
    [-0.4, 1.6, -6],
    [-0.8, 1.6, -8.5],
  ],
  anchors: [
    { position: [-0.6, 1.6, 4.8], target: [0.2, 1.1, -4] },
    { position: [0.4, 1.6, -3.8], target: [-2.8, 1.4, 2] },
    { position: [-1.6, 1.6, 1.4], target: [4, -0.4, -3] },
  ],
  trailers: {
    'harbour-evening': {
      filter: 'saturate(1.18) contrast(1.03)',
      path: [
        [0.6, 1.75, 5.5],
        [0.3, 1.65, 4.2],
        [-0.1, 1.55, 2.6],
        [-0.5, 1.5, 1],
        [-0.7, 1.55, -0.6],
      ],
      targets: [
        [-1.6, 1.7, -1],
        [-1.5, 1.6, -2.6],
        [-1.2, 1.5, -4.6],
        [-0.4, 1.4, -8],
        [1.2, 1.4, -14],
      ],
    },
    'harbour-houses': {
      filter: 'saturate(1.18) contrast(1.03)',
      path: [
        [0.9, 1.5, 3.2],
        [0.7, 1.5, 2.2],
        [0.4, 1.55, 0.8],
        [0.2, 1.6, -0.8],
        [0.1, 1.7, -2.2],
      ],
      targets: [
        [-3, 1.6, 0.4],
        [-3.2, 1.7, -0.8],
        [-3.2, 1.8, -2.2],
        [-3.2, 2, -3.8],
        [-3, 2.1, -6],
      ],
    },
    'harbour-boats': {
      filter: 'saturate(1.18) contrast(1.03)',
      path: [
        [6.2, 0.7, 4.6],
        [5.6, 0.5, 3],
        [5.2, 0.4, 1.4],
        [4.9, 0.5, -0.2],
        [4.4, 0.8, -1.6],
      ],
      targets: [
        [0.5, 0.6, 0.6],
        [0, 0.8, -0.4],
        [-0.6, 1, -1.4],
        [-1.2, 1.2, -2.4],
        [-1.8, 1.4, -3.6],
      ],
    },
    'harbour-lighthouse': {
      filter: 'saturate(1.18) contrast(1.03)',
      path: [
        [1.15, 1.7, -0.9],
        [1.15, 1.65, -2],
        [1.15, 1.6, -3.1],
        [1.1, 1.6, -4.2],
        [1.05, 1.65, -5.2],
      ],
      targets: [
        [5, 1.2, -14],
        [5.6, 1.4, -15],
        [6.4, 1.6, -17],
        [7.4, 2, -20],
        [8.6, 2.5, -23],
      ],
    },
    'harbour-cafe': {
      filter: 'saturate(1.18) contrast(1.03)',
      path: [
        [0.7, 1.5, -4.4],
        [0.5, 1.5, -3.6],
        [0.2, 1.5, -2.7],
        [-0.2, 1.5, -1.7],
        [-0.7, 1.45, -0.7],
      ],
      targets: [
        [-0.9, 0.6, -2.4],
        [-1.2, 0.65, -1.8],
        [-1.7, 0.75, -0.8],
        [-2.2, 0.9, 0.4],
        [-2.6, 1.05, 1.4],
      ],
    },
  },
};
