/*
 * Models a brick boat workshop in code and exports it as a scene with its lighting, starting view,
 * walking route and camera shots. The exported object hands over `build` uncalled; when run with a
 * model, it creates the surfaces once, then adds the shell, boat, bench, stove, lamps and outdoor
 * planting to that model. Groups and tilts give parts their own local frame, which is how `tools`
 * can lay out a flat board that ends up on the right wall. Light positions and camera points in
 * the scene object are world coordinates written by hand, so they must be kept in step with the
 * geometry.
 */
import type { Model, Point, Point2 } from '../build/Model';
import { boards, brick, metal, plaster, wood } from '../build/materials';
import { createRandom, hash } from '../build/noise';
import type { Scene } from '../build/Scene';
import { colour, type Surface, scale } from '../build/Surface';
import { boat } from './boat';
import { panes } from './openings';
import { crown } from './plants';

/**
 * The room spans x from -HALF to HALF and z from BACK to FRONT. Walls, roof and bench follow these
 * values, but the boat, lamps, stool, hedges and camera points use plain numbers, so resizing the
 * room means moving those by hand.
 */
const [HALF, BACK, FRONT, EAVES, RIDGE] = [3.3, -4.6, 4.2, 2.9, 4.5];

/** Hand tools on a pegboard that is centred on the origin and faces +z. */
function tools(model: Model, steel: Surface, handle: Surface): void {
  // Every measurement scales with `size` while x and y stay put as the blade's lower left corner.
  // Size 0.85 gives a blade 0.425 long.
  const saw = (x: number, y: number, size: number) => {
    model.polygon(
      steel,
      [x, y, 0.03],
      [1, 0, 0],
      [0, 1, 0],
      [
        [0, 0],
        [0.5 * size, 0.05 * size],
        [0.5 * size, 0.09 * size],
        [0, 0.15 * size],
      ],
      [],
      { density: 1.4, noCollision: true },
    );
    model.box(
      handle,
      [x - 0.05 * size, y - 0.01, 0.03],
      [0.11 * size, 0.17 * size, 0.03],
      { wear: 0.6 },
      'lrft',
    );
  };
  saw(-1.1, 0.42, 1);
  saw(-1.1, 0.2, 0.85);
  saw(-1.1, 0, 0.75);
  for (let i = 0; i < 7; i++) {
    const x = -0.36 + i * 0.085;
    // Handles hang from a common top at 0.5 and cycle through lengths 0.13, 0.15 and 0.17. The
    // blade is 0.14 tall and placed 0.14 below the handle's end, so the two meet: for i = 2 the
    // handle covers 0.5 to 0.33 and the blade 0.33 to 0.19.
    const length = 0.13 + 0.02 * (i % 3);
    model.tube(
      handle,
      [
        [x, 0.5, 0.03],
        [x, 0.5 - length, 0.03],
      ],
      0.014,
      6,
      1,
      { density: 1.4 },
    );
    model.box(
      steel,
      [x, 0.5 - length - 0.14, 0.03],
      [0.012 + i * 0.003, 0.14, 0.006],
      { density: 1.4 },
      'lrf',
    );
  }
  for (let i = 0; i < 4; i++) {
    const x = 0.4 + i * 0.17;
    model.tube(
      handle,
      [
        [x, 0.16, 0.035],
        [x, 0.5, 0.035],
      ],
      0.013,
      6,
      1,
      { density: 1.4 },
    );
    // The head starts 0.01 below the top of the handle so that they overlap without a gap. Heads
    // narrow from 0.12 to 0.084 across the four.
    model.box(steel, [x, 0.49, 0.035], [0.12 - i * 0.012, 0.04, 0.035], { density: 1.4 }, 'lrftu');
  }
  model.box(handle, [-0.32, 0.0, 0.06], [0.28, 0.07, 0.08], { wear: 0.6, density: 1.4 }, 'lrftu');
  model.box(handle, [0.06, 0.0, 0.06], [0.2, 0.06, 0.07], { wear: 0.6, density: 1.4 }, 'lrftu');
  const square: Point2[] = [
    [0, 0],
    [0.3, 0],
    [0.3, 0.035],
    [0.035, 0.035],
    [0.035, 0.2],
    [0, 0.2],
  ];
  model.polygon(steel, [0.45, -0.1, 0.03], [1, 0, 0], [0, 1, 0], square, [], {
    noCollision: true,
    density: 1.4,
  });
}

function build(model: Model): void {
  // The wood shavings take their numbers from this single generator in sequence, so adding a draw
  // or changing a count shifts the values of every later shaving. The paint tins and planks use
  // `hash` on their index instead and are unaffected.
  const random = createRandom(41);
  const bricks = brick(['#a8836c', '#9c7660', '#b49079', '#8f6a56', '#bb9c86'], '#c9bdab');
  const floor = boards(['#9b7a58', '#8d6d4d', '#a88662', '#7f6146'], 0.2, 2, 0.006);
  const lining = boards(['#c9a77c', '#bd9a6e', '#d2b389'], 0.125, 2);
  const beamWood = wood('#94714c', 1.3);
  const pine = wood('#d2b087', 1);
  const cedar = wood('#b08560', 1.1);
  const dark = wood('#5e4330', 1.2);
  const steel = metal('#9aa0a3', 0.12);
  const iron = metal('#2f3536', 0.2);
  const sill = plaster('#d8cbb6', 0.6);
  const rise = RIDGE - EAVES;

  // For the floor, walls and roof, the cross product of the two edge vectors points into the room.
  // Keep the edge order when changing a corner, because swapping the edges turns the surface
  // round.
  model.quad(floor, [-HALF, 0, FRONT], [HALF * 2, 0, 0], [0, 0, BACK - FRONT], { rotateGrain: true });
  // Two large windows in the left wall.
  const length = FRONT - BACK;
  const holes: Point2[] = [
    [1.0, 0.95],
    [4.9, 0.95],
  ];
  const [w, h] = [2.9, 1.75];
  // After the quarter turn, local x runs from FRONT towards BACK and local +z points into the
  // room. With a length of 8.8, the windows cover 1.0 to 3.9 and 4.9 to 7.8, leaving 1.0 of brick
  // before, between and after them. Their tops reach 2.7, just under EAVES.
  model.group([-HALF, 0, FRONT], Math.PI / 2, () => {
    model.polygon(
      bricks,
      [0, 0, 0],
      [1, 0, 0],
      [0, 1, 0],
      [
        [0, 0],
        [length, 0],
        [length, EAVES],
        [0, EAVES],
      ],
      holes.map(([x, y]) => [
        [x, y],
        [x + w, y],
        [x + w, y + h],
        [x, y + h],
      ]),
    );
    for (const [x, y] of holes) {
      panes(model, iron, sill, [x, y, 0], [w, h], [5, 3], 0.28);
      // The ledge is 0.1 wider than the window on either side, and its top ends 0.003 above the
      // lower edge of the hole, so the two faces do not coincide.
      model.box(dark, [x + w / 2, y - 0.047, 0.05], [w + 0.2, 0.05, 0.2], { wear: 0.4 }, 'lrftu');
    }
  });
  model.quad(bricks, [HALF, 0, BACK], [0, 0, length], [0, EAVES, 0]);
  const gable: Point2[] = [
    [-HALF, 0],
    [HALF, 0],
    [HALF, EAVES],
    [0, RIDGE],
    [-HALF, EAVES],
  ];
  model.polygon(bricks, [0, 0, BACK], [1, 0, 0], [0, 1, 0], gable, [
    [
      [-0.7, 2.55],
      [0.7, 2.55],
      [0.7, 3.45],
      [-0.7, 3.45],
    ],
  ]);
  // Corner and size repeat the hole cut in the gable above, from -0.7 to 0.7 and from 2.55 to
  // 3.45. Change both together or the panes no longer fill the opening.
  panes(model, iron, sill, [-0.7, 2.55, BACK], [1.4, 0.9], [3, 2]);
  // The u axis is reversed here so that this wall faces back into the room. The gable outline is
  // symmetrical about x = 0, so mirroring it does not alter its shape.
  model.polygon(bricks, [0, 0, FRONT], [-1, 0, 0], [0, 1, 0], gable, [], { density: 0.6 });
  // Length of one roof slope from eaves to ridge, about 3.67, reused as the length of the rafters.
  const slope = Math.hypot(HALF, rise);
  model.quad(lining, [-HALF, EAVES, FRONT], [0, 0, -length], [HALF, rise, 0], { density: 0.7 });
  model.quad(lining, [HALF, EAVES, BACK], [0, 0, length], [-HALF, rise, 0], { density: 0.7 });
  // Places five trusses, at z = -3.7, -1.95, -0.2, 1.55 and 3.3; the next step, 5.05, lies beyond
  // FRONT.
  for (let z = BACK + 0.9; z < FRONT; z += 1.75) {
    model.box(beamWood, [0, EAVES - 0.12, z], [HALF * 2, 0.2, 0.16], { wear: 0.2 }, 'fbtu');
    // A box's y is its underside, so this post starts at 2.98, exactly on top of the tie beam, and
    // ends at 4.38, a little below the ridge.
    model.box(beamWood, [0, EAVES + 0.08, z], [0.14, rise - 0.2, 0.14], {}, 'lrfb');
    for (const side of [-1, 1]) {
      // Each rafter is centred halfway along its slope and turned by the roof's own angle, about
      // 26 degrees. The sign follows `side`, so both fall away from the ridge, and the 0.12 drop
      // keeps them beneath the lining.
      model.tilt(
        [side * HALF * 0.5, EAVES + rise / 2 - 0.12, z],
        [0, 0, 1],
        -side * Math.atan2(rise, HALF),
        () => {
          model.box(beamWood, [0, -0.02, 0], [slope, 0.16, 0.12], {}, 'fbu');
        },
      );
    }
  }

  // The boat on its trestles, half finished.
  model.group([-0.35, 0.52, -0.3], 0.12, () => boat(model, [pine, cedar, pine], lining, dark, 3.7));
  // The trestles share the boat's x and its turn of 0.12, so all three must be changed together.
  // Their beams end at 0.54, slightly above the boat's origin at 0.52.
  for (const z of [-1.25, 0.75]) {
    model.group([-0.35, 0, z], 0.12, () => {
      model.box(beamWood, [0, 0.44, 0], [1.15, 0.1, 0.1], { wear: 0.5 }, 'lrfbtu');
      for (const side of [-1, 1]) {
        // The foot is set 0.1 to one side and the leg leans back by 0.22 radians. Over its 0.46
        // length that shifts the top by about 0.1, so both legs of a pair meet inside the beam.
        model.tilt([side * 0.48, 0, 0], [1, 0, 0], 0.22, () =>
          model.box(beamWood, [0, 0, -0.1], [0.06, 0.46, 0.06], { wear: 0.5 }),
        );
        model.tilt([side * 0.48, 0, 0], [1, 0, 0], -0.22, () =>
          model.box(beamWood, [0, 0, 0.1], [0.06, 0.46, 0.06], { wear: 0.5 }),
        );
      }
    });
  }

  // The bench along the right wall, its tool board and drawers.
  const bench = [HALF - 0.42, 0.86, -1.5] as const;
  // The top face lies at 0.86 + 0.08 = 0.94, the height that the plane, shavings and paint tins
  // below use as a literal.
  model.box(pine, bench, [0.78, 0.08, 3.6], { wear: 0.6 }, 'lfbtu');
  for (const z of [-3.1, -1.5, 0.1])
    model.box(beamWood, [HALF - 0.72, 0, z], [0.1, 0.86, 0.1], { wear: 0.5 });
  model.box(lining, [HALF - 0.4, 0.2, -1.5], [0.64, 0.04, 3.3], {}, 'lfbt');
  for (let i = 0; i < 3; i++) {
    // Drawers are 0.58 wide at a spacing of 0.62, which leaves gaps of 0.04, and they end 0.02
    // below the bench top.
    model.box(cedar, [HALF - 0.4, 0.6, -2.7 + i * 0.62], [0.7, 0.24, 0.58], { wear: 0.5 }, 'lfb');
    model.lathe(
      steel,
      [HALF - 0.77, 0.71, -2.7 + i * 0.62],
      [
        [0.02, 0],
        [0.02, 0.03],
        [0.001, 0.035],
      ],
      8,
      { noCollision: true },
    );
  }
  // The turn makes local +z point along -x, away from the right wall, so the tools laid out in
  // front of the board face the room.
  model.group([HALF - 0.02, 1.55, -1.5], -Math.PI / 2, () => {
    model.box(plaster('#4f7072', 0.6), [0, -0.22, 0], [2.9, 0.95, 0.03], { wear: 0.3 }, 'lrft');
    tools(model, steel, cedar);
  });
  // A vice, a plane with its shavings, a glue pot, jars.
  model.box(iron, [HALF - 0.86, 0.78, -0.1], [0.1, 0.15, 0.22], { wear: 0.4 });
  model.tube(
    steel,
    [
      [HALF - 0.97, 0.84, -0.24],
      [HALF - 0.97, 0.84, 0.04],
    ],
    0.012,
    6,
    1,
  );
  model.group([HALF - 0.5, 0.94, -1.2], 0.5, () => {
    model.box(cedar, [0, 0, 0], [0.08, 0.07, 0.28], { wear: 0.7, density: 1.5 });
    model.box(dark, [0, 0.07, 0.08], [0.03, 0.08, 0.05], { density: 1.5 });
  });
  const curl = (at: Point, size: number, yaw: number) =>
    model.group(at, yaw, () => {
      model.sheet(
        pine,
        [0.05, size * 5],
        [1, 10],
        (u, v) => {
          // The strip winds through 8 radians, about one and a quarter turns, while its radius
          // grows from 0.4 to 1 times `size`. The centre sits at height `size`, so the curl never
          // dips below the surface it lies on. The v term in x slides it sideways into a spiral.
          const r = size * (0.4 + 0.6 * v);
          return [(u - 0.5) * 0.045 + v * 0.03, size + r * Math.sin(v * 8), r * Math.cos(v * 8)];
        },
        { noCollision: true, maxLod: 1, tint: [1.15, 1.1, 1] },
      );
    });
  for (let i = 0; i < 26; i++)
    curl(
      [HALF - 1 - 0.8 * random.next() ** 2, 0, -2.2 + 2.6 * random.next()],
      0.018 + 0.022 * random.next(),
      random.next() * 6,
    );
  for (let i = 0; i < 7; i++)
    curl([HALF - 0.65 + 0.2 * random.next(), 0.94, -1 + 0.7 * random.next()], 0.018, random.next() * 6);
  const paints = ['#c9483a', '#e2a63a', '#2f7a86', '#e9e0cd', '#4c7a4e', '#2e4a66'];
  paints.forEach((hex, i) => {
    // The names are in the order x, z, y, unlike the points elsewhere.
    const [x, z, y] = [HALF - 0.24 - 0.12 * hash(i, 2), -3.05 + i * 0.16, 0.94];
    model.lathe(
      steel,
      [x, y, z],
      [
        [0.055, 0],
        [0.055, 0.12],
        [0.05, 0.125],
      ],
      12,
      { density: 1.3 },
    );
    // The paint surface sits just under the rim at 0.125. The coloured band below has radius
    // 0.0565 against the tin's 0.055, which keeps it outside the metal.
    model.disc(plaster(hex, 0.3), [x, y + 0.118, z], 0.05, 12, { density: 1.3 });
    model.lathe(
      plaster(hex, 0.3),
      [x, y + 0.03, z],
      [
        [0.0565, 0],
        [0.0565, 0.06],
      ],
      12,
      { density: 1.3 },
    );
  });

  // Planks against the back wall, a stool, a stove with its pipe.
  for (let i = 0; i < 9; i++) {
    const height = 2 + 0.7 * hash(i, 6);
    // The negative tilt leans the planks towards the back wall. A plank 2.7 tall moves back by
    // about 0.35 at the top, and the nearest foot stands 0.38 from the wall, so longer planks or a
    // steeper lean need the foot moved out.
    model.tilt([-2.9 + i * 0.2, 0, BACK + 0.42 - 0.02 * (i % 3)], [1, 0, 0], -0.13, () => {
      model.box(
        [pine, cedar, beamWood][i % 3] as Surface,
        [0, 0, 0],
        [0.17, height, 0.03],
        { wear: 0.4 },
        'lrft',
      );
    });
  }
  model.group([1.55, 0, 0.9], 0.4, () => {
    model.lathe(
      cedar,
      [0, 0.6, 0],
      [
        [0.001, 0],
        [0.17, 0],
        [0.18, 0.02],
        [0.17, 0.045],
        [0.001, 0.045],
      ],
      18,
      { density: 1.3 },
    );
    for (let i = 0; i < 4; i++) {
      const a = (i / 4) * Math.PI * 2 + 0.4;
      model.tube(
        beamWood,
        [
          [Math.cos(a) * 0.2, 0, Math.sin(a) * 0.2],
          [Math.cos(a) * 0.11, 0.61, Math.sin(a) * 0.11],
        ],
        0.018,
        6,
        1,
      );
    }
  });
  model.group([2.35, 0, BACK + 0.75], 0, () => {
    model.lathe(
      iron,
      [0, 0.18, 0],
      [
        [0.001, 0],
        [0.28, 0],
        [0.31, 0.06],
        [0.31, 0.75],
        [0.34, 0.77],
        [0.34, 0.8],
        [0.001, 0.84],
      ],
      20,
      { wear: 0.2 },
    );
    for (const a of [0.5, 2.6, 4.7])
      model.tube(
        iron,
        [
          [Math.cos(a) * 0.26, 0, Math.sin(a) * 0.26],
          [Math.cos(a) * 0.2, 0.2, Math.sin(a) * 0.2],
        ],
        0.022,
        6,
        1,
      );
    model.box(
      plaster('#ffffff', 0.2),
      [0, 0.4, 0.31],
      [0.22, 0.14, 0.02],
      { emissive: [1.6, 0.55, 0.08] },
      'f',
    );
    model.box(iron, [0, 0.34, 0.315], [0.28, 0.05, 0.03]);
    model.box(iron, [0, 0.55, 0.315], [0.28, 0.04, 0.03]);
    // At this x the roof is about 3.36 high, so a pipe ending at 3.8 passes through it. A higher
    // roof needs this end checked again.
    model.tube(
      iron,
      [
        [0, 1, 0],
        [0, EAVES + 0.9, 0],
      ],
      0.075,
      12,
      1,
    );
  });

  // Lamps over bench and boat, a coil of rope, oars on the beams, leaves outside.
  for (const [x, z] of [
    [1.9, -1.5],
    [-0.35, 0.3],
  ] as const) {
    // These x and z values are repeated in the scene's `lamps`, whose lights sit at 2.02, just
    // below the shade's rim at 2.08. Move a lamp in both places.
    model.tube(
      iron,
      [
        [x, EAVES - 0.1, z],
        [x, 2.28, z],
      ],
      0.006,
      4,
      1,
      { noCollision: true },
    );
    model.lathe(
      plaster('#2f6a5c', 0.4),
      [x, 2.08, z],
      [
        [0.21, 0],
        [0.17, 0.08],
        [0.06, 0.15],
        [0.04, 0.22],
      ],
      18,
      { density: 1.3 },
    );
    // The inner lining lies slightly inside the shade and lists its points from top to rim, the
    // opposite of the shade, which reverses its winding.
    model.lathe(
      plaster('#f5efe0', 0.2),
      [x, 2.08, z],
      [
        [0.05, 0.15],
        [0.16, 0.075],
        [0.205, 0],
      ],
      18,
      { emissive: [0.7, 0.5, 0.28] },
    );
    model.lathe(
      plaster('#ffffff', 0.1),
      [x, 2.08, z],
      [
        [0.001, 0],
        [0.04, 0.025],
        [0.04, 0.06],
        [0.015, 0.12],
      ],
      10,
      { emissive: [1.7, 1, 0.4] },
    );
  }
  // The undersides rest at about 2.98, the top of the tie beams, and the length crosses the middle
  // three.
  for (const x of [-1.5, -1.3])
    model.tube(
      pine,
      [
        [x, EAVES + 0.1, -2.6],
        [x, EAVES + 0.1, 1.6],
      ],
      0.024,
      6,
      1,
    );
  const rope = plaster('#cdb387', 1);
  // Twelve steps make one turn, so 61 points give exactly five. Each turn climbs 0.042, more than
  // the rope's thickness of 0.032, so the loops do not merge, and the sine term makes them
  // slightly uneven.
  const coil = Array.from({ length: 61 }, (_, i): Point => {
    const a = (i / 12) * Math.PI * 2;
    return [1.1 + Math.cos(a) * (0.2 + 0.01 * Math.sin(i)), 0.02 + i * 0.0035, 2.4 + Math.sin(a) * 0.2];
  });
  model.tube(rope, coil, 0.016, 5, 90);
  const hedge = { palette: ['#a3bb8a', '#93ae7c', '#b4c89c', '#86a06f'], length: 0.3, aspect: 0.55 };
  crown(model, [-6.6, 0.8, -2.4], [1.6, 2, 2.4], 330, hedge, 3);
  crown(model, [-6.9, 0.9, 1.6], [1.6, 2.2, 2.2], 330, hedge, 4);
  // The ground ends at x = -3.4, just outside the left wall, and lies 0.3 below the floor, so it
  // cannot show through the boards.
  model.quad(plaster('#7b8f52', 1), [-14, -0.3, 9], [10.6, 0, 0], [0, 0, -18], { density: 0.15 });
}

/**
 * The sun vector points upwards and towards -x, the side with the two large windows. The third
 * lamp stands 0.14 in front of the stove's glowing opening and has to follow the stove. `start`
 * shares its position with the first walk point and the first anchor. The walk goes back along the
 * boat's right side, crosses behind it and returns on the left. Each trailer has five path points
 * and five targets, so add or remove them in pairs.
 */
export const workshop: Scene = {
  name: 'workshop',
  title: 'Boat Workshop',
  mapID: 'c41a9d3e-77f2-4d0b-9b64-5e8a1c63f703',
  exposure: 0.95,
  lighting: {
    rays: 160,
    sky: {
      top: scale(colour('#6aa2dd'), 3.2),
      horizon: scale(colour('#e6ead9'), 3.2),
      ground: scale(colour('#8f9a68'), 1.2),
      cloud: [3, 2.9, 2.7],
      clouds: 0.4,
      sun: [-0.79, 0.52, 0.33],
      sunlight: [9.6, 8, 6],
    },
    lamps: [
      { at: [1.9, 2.02, -1.5], light: [1.5, 1.05, 0.6], size: 0.12 },
      { at: [-0.35, 2.02, 0.3], light: [1.1, 0.77, 0.44], size: 0.12 },
      { at: [2.35, 0.45, BACK + 1.2], light: [0.5, 0.17, 0.04], size: 0.15 },
    ],
  },
  build,
  start: { position: [1.1, 1.6, 3.4], target: [-0.2, 1, -1.5] },
  walk: [
    [1.1, 1.6, 3.4],
    [1.4, 1.6, 1.8],
    [1.4, 1.6, 0],
    [1.3, 1.6, -2],
    [0.8, 1.6, -3.4],
    [-1.2, 1.6, -3.2],
    [-2, 1.6, -1],
    [-2, 1.6, 1.4],
    [-0.8, 1.6, 2.9],
  ],
  anchors: [
    { position: [1.1, 1.6, 3.4], target: [-0.2, 0.9, -1.5] },
    { position: [0.7, 1.6, -3.5], target: [-0.9, 0.9, 0.6] },
    { position: [-2, 1.6, 1.6], target: [2.6, 1.2, -1.6] },
  ],
  trailers: {
    'workshop-boat': {
      path: [
        [1.7, 1.7, 3.7],
        [1.5, 1.6, 2.3],
        [1.3, 1.5, 0.9],
        [1.15, 1.45, -0.4],
        [0.9, 1.5, -1.6],
      ],
      targets: [
        [-0.6, 1, 0],
        [-0.4, 0.95, -1],
        [0.5, 1, -2.4],
        [1.8, 1.1, -3],
        [2.8, 1.2, -2.8],
      ],
    },
    'workshop-bench': {
      path: [
        [0.8, 1.6, -3.9],
        [0.95, 1.55, -3],
        [1, 1.5, -2],
        [0.95, 1.5, -1],
        [0.85, 1.55, -0.1],
      ],
      targets: [
        [3.1, 1.15, -2],
        [3.1, 1.1, -1.7],
        [3.1, 1.1, -1.3],
        [3.1, 1.1, -1],
        [3, 1.05, -0.8],
      ],
    },
    'workshop-light': {
      path: [
        [1.6, 1.75, -3.4],
        [1.4, 1.65, -2.7],
        [1.35, 1.5, -1.7],
        [1.4, 1.45, -0.6],
        [1.5, 1.5, 0.7],
      ],
      targets: [
        [-1.2, 1, 0],
        [-1.3, 1, 0.3],
        [-1.5, 1.05, 0.4],
        [-2, 1.15, 0.3],
        [-2.6, 1.25, 0.1],
      ],
    },
    'workshop-stern': {
      path: [
        [-1.9, 1.15, 3.3],
        [-1.2, 1.2, 3.1],
        [-0.4, 1.35, 3],
        [0.4, 1.5, 2.8],
        [1, 1.6, 2.3],
      ],
      targets: [
        [-0.4, 0.85, 0.6],
        [-0.4, 0.85, 0.3],
        [-0.4, 0.9, -0.2],
        [-0.3, 0.95, -0.8],
        [-0.2, 1, -1.4],
      ],
    },
  },
};
