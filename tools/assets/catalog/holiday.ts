/*
 * Builds winter decorations: a candy cane, a lamp post, strings of lights, presents, snow-covered
 * rocks, a snowman and a tree topper. No part has a joint, so all models stand still. Symmetrical
 * pieces are modelled once and then paired, mirrored or repeated in a ring, so a change to one
 * piece shows in its copies. The bow is shared by the cane, the wreath and the gifts, and the
 * table at the end adds size and camera height.
 */
import { blob, lump } from '../kit/blob';
import { along, cos, cycle, sin, times, type V3 } from '../kit/math';
import type { Item } from '../kit/motion';
import { mirrored, oval, path, place, star } from '../kit/outlines';
import { blend, C, type Paint } from '../kit/palette';
import { decals, slab } from '../kit/relief';
import { join, type Shape } from '../kit/Shape';
import { ball, box, drum, egg, lathe, sheet, taper, torus, tube, turned } from '../kit/solids';
import type { ModelSpec, ModelSpecs } from './ModelSpec';
import { boulder, mound } from './plants';

/** A ribbon bow, 2 wide, whose knot is at the origin. */
function bow(paint: Paint, hasTails = true): Shape {
  // One loop, starting and ending at the knot. Scaling z by 3 flattens the round tube into a
  // ribbon. The other half of the bow comes from pairing.
  const loop = tube(
    [
      [0, 0, 0],
      [0.45, 0.5, 0],
      [0.9, 0.42, 0],
      [0.75, -0.02, 0],
      [0, -0.02, 0],
    ],
    0.09,
    8,
    18,
  ).scale(1, 1, 3);
  const tail = slab(path('M0 0 .2 0 .68 -.8 .44 -.74 .34 -.98'), 0.1, 0.03, 0, 1).at(0, 0, 0.1);
  // The tail joins before the pairing, so it appears on both sides or, for a bow on a parcel, not
  // at all.
  return join(join(loop, hasTails ? [tail] : []).pair(), egg(0.2, 0.2, 0.3, 10).at(0, 0.04)).paint(paint);
}

function candyCane() {
  // Finds the centre line at a distance s from the foot: straight up for 1.6, then round a circle
  // of radius 0.38. The constant turns arc length into degrees. At the end, s = 2.95, the angle is
  // about 204 degrees, which gives x 0.73 and height 1.45, so the tip already points down.
  const spine = (s: number): [x: number, y: number, heading: number] => {
    const angle = Math.max(0, s - 1.6) * (180 / Math.PI / 0.38);
    return [0.38 - 0.38 * cos(angle), Math.min(s, 1.6) + 0.38 * sin(angle), angle];
  };
  const LENGTH = 2.95;
  // The mesh itself twists, so that the stripes follow its edges.
  const cane = sheet(12, 60, (u, v) => {
    const [x, y, heading] = spine(v * LENGTH);
    // The v term twists the grid by about three turns along the cane. Colour depends on u alone,
    // so its four bands wind round like painted stripes.
    const around = u * 360 + v * 1100;
    const radius = 0.13;
    return [
      x + radius * sin(around) * cos(heading),
      y - radius * sin(around) * sin(heading),
      radius * cos(around),
    ];
  }).paintFaces((_, __, uv) => (Math.floor(uv.x * 4) % 2 ? C.red : C.white));
  // The ball closes the open end of the tube and is slightly thinner than it, 0.128 against 0.13,
  // so it does not bulge out. The mound stays outside the tilted group to lie level.
  const [x, y] = spine(LENGTH);
  return [
    join(cane, ball(0.128).at(x, y).paint(C.white), bow(C.green).scale(0.42).at(0, 1.05, 0.14)).turnZ(-6),
    mound(0.45, C.snow),
  ];
}

function lampPost() {
  const glass = lathe(
    [
      [0.17, 2.1],
      [0.3, 2.6],
    ],
    6,
  ).paint(({ y }) => blend('#fff2b0', '#ffb53d', (y - 2.1) * 2), 'glow');
  // The six bars follow the slope of the glass at 0.005 outside it, from 0.175 to 0.305, so a
  // change to the glass profile needs the same change here.
  const iron = join(
    turned(
      [
        [0.24, 0],
        [0.22, 0.2],
        [0.12, 0.32],
        [0.1, 0.7],
        [0.06, 0.78],
        [0.05, 1.95],
        [0.2, 2.06],
        [0.2, 2.12],
      ],
      0.03,
      14,
    ),
    tube(
      [
        [0, 2.1, 0.175],
        [0, 2.6, 0.305],
      ],
      0.02,
      5,
    ).ring(6),
    turned(
      [
        [0.38, 2.58],
        [0.38, 2.64],
        [0.06, 2.88],
        [0.04, 3],
      ],
      0.02,
      12,
    ),
    ball(0.06, 8).at(0, 3.02),
  );
  // Made upright around the origin and hung on the post afterwards. The berries need a ring about
  // Z, since the wreath faces the front.
  const wreath = join(
    times(12, (i) =>
      ball(0.095, 7)
        .at(0.24 * sin(i * 30), 0.24 * cos(i * 30))
        .paint(blend(C.green, C.pine, (i % 2) * 0.6), 'matt'),
    ),
    ball(0.04, 6).at(0, 0.25, 0.09).ring(5, 'Z').paint(C.red),
    bow(C.red).scale(0.22).at(0, -0.22, 0.1),
  );
  return [
    iron.paint('#3a6a66'),
    glass,
    turned(
      [
        [0.36, 2.66],
        [0.3, 2.76],
        [0.08, 2.92],
      ],
      0.05,
      12,
    ).paint(C.snow, 'matt'),
    wreath.at(0, 1.55, 0.12),
    mound(0.5, C.snow),
  ];
}

/** Strings of coloured bulbs between two poles. */
function lightWall() {
  // A point on a string, with t from 0 at the left pole to 1 at the right. The sine makes it hang
  // lowest in the middle: row 1 at t = 0.5 gives x 0 and height 1.9 - 0.55 - 0.26 = 1.09.
  const sag = (t: number, row: number): V3 => [t * 2.4 - 1.2, 1.9 - row * 0.55 - 0.26 * sin(t * 180), 0];
  // Bulbs ask the same function for their place, so they stay on the wire. Their t runs from about
  // 0.095 to 0.905, which keeps them clear of both poles. The colour shifts by two per row, so
  // bulbs above one another differ.
  const strings = times(3, (row) => [
    tube(
      along(6, (t) => sag(t, row)),
      0.016,
      4,
      12,
    ).paint(C.green),
    times(7, (i) =>
      join(
        lathe(
          [
            [0.035, -0.06],
            [0.035, 0.01],
          ],
          6,
        ).paint(C.green),
        egg(0.08, 0.12, 0.08, 8)
          .at(0, -0.16)
          .paint(
            ({ y }) =>
              blend(cycle([C.red, C.yellow, C.sky, C.lime, C.pink], i + row * 2), '#fff', -y * 1.4 - 0.1),
            'glow',
          ),
      )
        .turnZ(i % 2 ? 12 : -12)
        .at(...sag((i + 0.7) / 7.4, row)),
    ),
  ]);
  const pole = join(
    tube(
      [
        [0, 0, 0],
        [0, 2, 0],
      ],
      0.05,
      8,
      12,
    ).paintFaces((_, __, uv) => (Math.floor(uv.y * 16) % 2 ? C.white : C.red)),
    ball(0.1).at(0, 2.06).paint(C.gold, 'metal'),
    mound(0.26, C.snow),
  );
  // The poles stand at 1.2 to either side, which must match the ends of the strings.
  return [strings, pole.at(1.2, 0).pair()];
}

/**
 * Width serves for depth as well. The square base is what lets one decorated side be repeated four
 * times and one band be crossed with its own copy.
 */
function present(
  width: number,
  height: number,
  paper: Paint,
  ribbon: Paint,
  pattern: (side: Shape) => Shape,
) {
  const body = box(width, height, width, 0.04).paint(paper);
  // The first box wraps the body and the second the lid. Each exceeds what it covers, the second
  // by 0.04 in width, so the ribbon is not swallowed by the paper.
  const band = join(
    box(0.2, height + 0.02, width + 0.05, 0.015),
    box(0.2, 0.27, width + 0.14, 0.02).at(0, height / 2 - 0.02),
  ).paint(ribbon);
  const loops = bow(ribbon, false)
    .scale(0.46)
    .at(0, height / 2 + 0.15);
  // The second pair of loops lies across the first and is narrower, so the two can be told apart.
  return [
    body,
    pattern(body).ring(4),
    box(width + 0.1, 0.22, width + 0.1, 0.04)
      .at(0, height / 2 - 0.02)
      .paint(blend(paper, C.white, 0.04)),
    band,
    band.turnY(90),
    loops.turnY(20),
    loops.turnY(110).scale(0.8, 1, 0.8),
  ];
}

/**
 * The ribbon boxes are 1.53 long, just over the lid's diameter of 1.5, so their ends show at the
 * edge.
 */
const hatBox = () => [
  drum(0.7, 0.7, 32).paintFaces((_, __, uv) => (Math.floor(uv.x * 16) % 2 ? C.white : C.green)),
  drum(0.75, 0.22, 28).at(0, 0.58).paint(C.green),
  [0, 90].map((turn) =>
    box(0.2, 0.8, 1.53, 0.03)
      .at(0, 0.42)
      .turnY(turn - 25)
      .paint(C.red),
  ),
  bow(C.red, false).scale(0.55).turnY(20).at(0, 0.87),
];

/**
 * The first three numbers are dimensions, not a position. Move the rock afterwards.
 */
const snowyRock = (x: number, y: number, z: number, seed: number) =>
  boulder(x, y, z, seed, { paint: C.snow, thickness: 0.08 });

const snowball = (radius: number, sides = 20) => ball(radius, sides).paint(C.snow, 'matt');

function snowpile() {
  // The lumps are centred on the ground, so half of each would hang below it. The warp lifts
  // everything under 0 to 0 and gives the drift a flat base.
  const drift = blob(
    0.25,
    24,
    lump([0, 0, 0], 0.85, 0.72, 0.75),
    lump([0.7, 0, 0.1], 0.55, 0.36, 0.55),
    lump([-0.65, 0, 0.15], 0.55, 0.3, 0.5),
  ).warp(({ x, y, z }) => [x, Math.max(0, y), z]);
  const shovel = join(
    tube(
      [
        [0, 0.3, 0],
        [0, 1, 0],
      ],
      0.035,
    ).paint(C.tan),
    join(box(0.42, 0.5, 0.06, 0.028).at(0, 0.12), torus(0.11, 0.03, 12, 6).turnX(90).at(0, 1.12)).paint(
      C.red,
    ),
  );
  // The shovel is turned before it is moved, so it tilts about its blade and stays stuck in the
  // drift. The lower two snowballs are 0.32 apart, twice their radius, so they touch, and the
  // third rests between them.
  return [
    drift.paint(({ y }) => blend('#cfe4fb', C.snow, y * 2.5), 'matt'),
    shovel.turnZ(-16).at(0.3, 0.58, 0.15),
    (
      [
        [-0.35, 0.15],
        [-0.03, 0.15],
        [-0.19, 0.41],
      ] as const
    ).map(([x, y]) => snowball(0.16, 12).at(x, y, 0.92)),
  ];
}

function snowman() {
  const coal = (radius: number, ...at: V3) =>
    ball(radius, 7)
      .at(...at)
      .paint(C.ink);
  const arm = join(
    tube(
      [
        [0.38, 1.28, 0],
        [0.98, 1.62, 0],
      ],
      taper(0.035, 0.025),
      6,
    ),
    tube(
      [
        [0.8, 1.52, 0],
        [0.84, 1.76, 0],
      ],
      0.022,
      5,
    ),
    tube(
      [
        [0.8, 1.52, 0],
        [1.02, 1.46, 0],
      ],
      0.022,
      5,
    ),
  );
  // The balls overlap, so no neck shows between them. The five mouth coals follow a parabola: the
  // middle one is at 1.67 and the outer ones at 1.726, which makes a smile, and the outer ones sit
  // 0.008 further back to follow the head. The hat is tilted before it is raised, so it leans
  // about its own brim.
  return [
    snowball(0.62).at(0, 0.56),
    snowball(0.47).at(0, 1.2),
    snowball(0.37).at(0, 1.82),
    coal(0.045, 0.13, 1.92, 0.32).pair(),
    times(5, (i) => coal(0.026, (i - 2) * 0.075, 1.67 + 0.014 * (i - 2) ** 2, 0.335 - 0.002 * (i - 2) ** 2)),
    coal(0.05, 0, 1.3, 0.46),
    coal(0.05, 0, 1.1, 0.46),
    coal(0.05, 0, 0.78, 0.58),
    tube(
      [
        [0, 1.82, 0.33],
        [0, 1.8, 0.7],
      ],
      taper(0.065, 0.015),
    ).paint(C.orange),
    arm.pair().paint(C.wood, 'matt'),
    join(
      torus(0.3, 0.085).at(0, 1.55),
      tube(
        [
          [0.2, 1.54, 0.3],
          [0.27, 1.35, 0.4],
          [0.28, 1.08, 0.44],
        ],
        0.085,
      ),
    ).paint(C.red, 'matt'),
    join(
      join(drum(0.38, 0.05), drum(0.23, 0.4, 18, 0.26)).paint(C.slate),
      drum(0.245, 0.13).at(0, 0.02).paint(C.red),
    )
      .turnZ(-8)
      .at(0.03, 2.1),
  ];
}

/** An eight-pointed tree topper on a coil. */
function treeStar() {
  // Four segments give a spike with sharp edges, widest at 0.22 from the centre.
  const spike = (length: number) =>
    lathe(
      [
        [0, 0],
        [0.22, 0.22],
        [0, length],
      ],
      4,
    )
      .scale(1, 1, 0.8)
      .faceted();
  // The shorter white spikes are turned by 45 degrees to fill the gaps between the gold ones. The
  // coil makes four turns while it drops from -0.85 to -1.35 and widens from 0.03 to 0.28.
  return [
    join(spike(1).ring(4, 'Z').paint(C.gold), spike(0.68).turnZ(45).ring(4, 'Z').paint(C.white)).finish(
      'metal',
    ),
    egg(0.13, 0.13, 0.22).paint(C.red),
    tube(
      along(
        24,
        (t): V3 => [(0.03 + 0.25 * t) * sin(t * 1440), -0.85 - 0.5 * t, (0.03 + 0.25 * t) * cos(t * 1440)],
      ),
      0.028,
      6,
      60,
    ).paint(C.gold, 'metal'),
  ];
}

const ornament = (size: number, build: () => Item, elevation = 12): ModelSpec => ({
  size,
  build,
  view: { elevation },
});

/**
 * The patterns of both box presents keep to the sides, starting at 0.185 for the dots and 0.15 for
 * the stars, because the ribbon covers the middle up to 0.1.
 */
export const holiday: ModelSpecs = {
  CandyCane: ornament(1, candyCane),
  LampPost: ornament(2.2, lampPost, 5),
  LightWall: ornament(2.2, lightWall, 5),
  PresentA: ornament(
    0.45,
    () =>
      present(1.1, 0.9, C.red, C.yellow, (side) =>
        decals(side, [
          mirrored([...oval(0.25, 0.12, 0.065), ...oval(0.4, -0.08, 0.065), ...oval(0.25, -0.28, 0.065)]),
          C.white,
        ]),
      ),
    22,
  ),
  PresentB: ornament(
    0.6,
    () =>
      present(0.85, 1.3, C.blue, C.white, (side) =>
        decals(side, [
          mirrored([0.3, -0.05, -0.4].flatMap((y) => place(star(5, 0.11, 0.05), 0.26, y))),
          C.yellow,
        ]),
      ),
    20,
  ),
  PresentE: ornament(0.45, hatBox, 24),
  SnowrockA: ornament(0.6, () => [snowyRock(0.8, 0.66, 0.7, 21), mound(0.9, C.snow).scale(1, 0.5, 1)]),
  SnowrockB: ornament(1, () => [
    snowyRock(0.6, 1.1, 0.56, 22),
    boulder(0.3, 0.26, 0.28, 23).at(-0.5, 0, 0.4),
    mound(0.85, C.snow).scale(1, 0.5, 1),
  ]),
  SnowrockC: ornament(1.4, () => [
    snowyRock(0.8, 0.8, 0.7, 24).at(-0.3, 0),
    snowyRock(0.52, 0.46, 0.5, 25).at(0.65, 0, 0.35),
    mound(1.2, C.snow).scale(1, 0.35, 0.8),
  ]),
  Snowpile: ornament(1.3, snowpile),
  Snowman: ornament(1.4, snowman, 6),
  Star: ornament(0.6, treeStar, 6),
};
