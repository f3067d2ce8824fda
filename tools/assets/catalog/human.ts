/*
 * Builds nine costume pieces from parametric solids and lists them in a table of model specs. Each
 * builder shapes and paints its parts near the origin, then returns an item in which moving parts
 * sit inside `joint` calls; a joint pairs a pivot with a pose computed from time `t`, and still
 * parts are plain shapes. The table holds the builder functions themselves, so none of the pieces
 * is made until something calls `build`. Angles are in degrees and the fronts look towards +Z.
 */
import { cushion } from '../kit/blob';
import { along, cos, cycle, sin, times, type V3 } from '../kit/math';
import { bump, hover, type Item, joint, ORIGIN, wave } from '../kit/motion';
import { HEART, letters, oval, path, place, rectangle } from '../kit/outlines';
import { blend, C } from '../kit/palette';
import { decorated, flat, slab } from '../kit/relief';
import { join } from '../kit/Shape';
import { ball, box, egg, fillet, knob, lathe, sheet, torus, tube } from '../kit/solids';
import { twinkle } from './game';
import type { ModelSpec, ModelSpecs } from './ModelSpec';

function bowtie() {
  const wing = cushion(
    path(
      'M.02 .14C.3 .3 .7 .62 .92 .56C1.08 .4 .98 .15 .98 0C.98 -.15 1.08 -.4 .92 -.56C.7 -.62 .3 -.3 .02 -.14',
    ),
    0.4,
    18,
  ).paint(C.red);
  const dots = (
    [
      [0.42, 0.08],
      [0.76, 0.32],
      [0.8, -0.04],
      [0.62, -0.27],
    ] as const
  ).flatMap(([x, y]) => oval(x, y, 0.07, 0.07, 10));
  // Three swings of up to 12 degrees are multiplied by a `bump` over 0 to 0.8, so the tie hangs
  // still wherever the bump is zero.
  const wiggle = (t: number) => ({ turn: [0, 0, 12 * wave(t, 3) * bump(t, 0, 0.8)] as V3 });
  return joint(
    ORIGIN,
    wiggle,
    decorated(wing, [dots, C.white]).pair(),
    box(0.34, 0.44, 0.42, 0.13).paint(C.wine),
  );
}

const censored = () => [
  slab(rectangle(0, 0, 2.3, 0.72, 0.06), 0.14, 0.02).paint(C.ink),
  slab(rectangle(0, 0, 2.3, 0.72, 0.06), 0.1, 0.03, 0.04).paint(C.white),
  flat(letters('CENSORED', 0.29, 'bold'))
    .scale(1, 1.35, 1)
    .at(0, 0, 0.08)
    .bothSides()
    .paint(C.white),
];

const googly = () =>
  [-1, 1].map((side) => {
    const at: V3 = [side * 0.53, 0, 0];
    // Set 0.19 below the eye's centre, which is the joint's pivot, so that turning it swings it
    // round the eye. Its far edge reaches 0.19 + 0.25 = 0.44, inside the 0.5 rim.
    const pupil = egg(0.25, 0.25, 0.06, 18).at(at[0], -0.19, 0.13).paint(C.ink);
    // The right eye gains 360 degrees as `t` goes from 0 to 1, so its loop closes without a jump;
    // the left one swings about -40.
    return [
      knob(0.5, 0.12, 28)
        .at(...at)
        .paint(C.white),
      torus(0.5, 0.035, 28, 6).turnX(90).at(at[0], 0, 0.1).paint(C.silver),
      lathe(
        along(4, (t) => [0.5 * cos(t * 90), 0.1 + 0.2 * sin(t * 90)]),
        24,
      )
        .turnX(90)
        .at(...at)
        .paint('#fff', 'glass', 0.1),
      joint(
        at,
        (t) => ({ turn: [0, 0, side > 0 ? 130 + 360 * t + 40 * wave(t, 2) : -40 + 70 * wave(t, 3)] }),
        pupil,
      ),
    ];
  });

const halo = () =>
  joint(
    ORIGIN,
    hover(0.06),
    join(
      torus(1, 0.11, 40, 10).paint(({ y }) => blend('#ffc21f', '#fff6b8', 0.5 + y * 5), 'glow'),
      torus(1, 0.2, 40, 8).paint('#ffe066', 'haze', 0.14),
    ).turnZ(8),
    twinkle([0.75, 0.65, 0], 0.24),
    twinkle([-0.9, 0.42, 0], 0.16, 0.5),
  );

function horns() {
  const horn = tube(
    [
      [0.45, 0.68, 0],
      [0.78, 0.98, 0],
      [0.86, 1.35, 0],
      [0.66, 1.72, 0],
    ],
    (t) => 0.23 * (1 - t) ** 0.8 + 0.015,
    12,
    14,
  );
  // Height serves as the blend factor: about 0 at the base (0.68 - 0.7) and 1 at the tip (1.72 -
  // 0.7). The headband spans -115 to 115 degrees from the top, which leaves it open below.
  return [
    horn.pair().paint(({ y }) => blend('#c4162a', '#ff5a3c', y - 0.7)),
    tube(
      along(10, (t): V3 => [0.82 * sin(t * 230 - 115), 0.85 * cos(t * 230 - 115), 0]),
      0.055,
    )
      .scale(1, 1, 2)
      .paint(C.wine),
  ];
}

function mustache() {
  const spine: V3[] = [
    [0.14, 0.08, 0],
    [0.42, -0.06, 0],
    [0.78, -0.14, 0],
    [1.05, 0.02, 0],
    [1.06, 0.28, 0],
    [0.88, 0.3, 0],
  ];
  // The radius peaks at 0.235 where t = 0.14 and shrinks to about 0.025 at t = 1, where the cosine
  // is taken near 89 degrees. If these numbers change, `max` still keeps a negative base out of
  // the fractional power, which would give NaN.
  const half = tube(spine, (t) => 0.025 + 0.21 * Math.max(0, cos((t - 0.14) * 104)) ** 2.5, 12, 26)
    .scale(1, 1, 0.7)
    .paint((_, __, uv) => blend(C.brown, C.wood, 0.3 + 0.3 * cos(uv.x * 2160)));
  // Each half has its own joint, and `side` flips the turn along with the shape, so both tips rise
  // and fall together.
  return [1, -1].map((side) =>
    joint(
      ORIGIN,
      (t) => ({ turn: [0, 0, side * 8 * bump(t, 0.1, 0.7) * wave(t, 4)] }),
      half.scale(side, 1, 1),
    ),
  );
}

function tiara() {
  const onBand = (angle: number, y: number): V3 => [sin(angle), y, cos(angle)];
  const arches = (
    [
      [0, 1, C.pink],
      [36, 0.7, C.sky],
      [-36, 0.7, C.sky],
      [68, 0.45, C.purple],
      [-68, 0.45, C.purple],
    ] as const
  ).map(([angle, height, paint]) => {
    // Half an arch at the front of the band. `pair` mirrors it across x = 0, so that has to happen
    // before `turnY` carries the arch to its place.
    const side = tube(
      [onBand(10, 0), onBand(17, height * 0.35), onBand(7, height * 0.72), onBand(0, height)],
      0.038,
      6,
      8,
    );
    const gem = egg(0.17, 0.24, 0.12, 6)
      .scale(height)
      .faceted()
      .at(0, height * 0.4, 1.01)
      .paint(paint);
    return join(
      side.pair().paint(C.silver, 'metal'),
      gem,
      ball(0.075, 10)
        .at(0, height + 0.07, 1)
        .paint(C.white),
    ).turnY(angle);
  });
  const band = tube(
    along(12, (t) => onBand(t * 280 - 140, 0)),
    0.06,
    8,
    30,
  ).paint(C.silver, 'metal');
  const pearls = times(11, (i) =>
    ball(0.055, 7)
      .at(0, 0.02, 1.06)
      .turnY((i - 5) * 15)
      .paint(C.blush),
  );
  return joint(ORIGIN, hover(0.03, 10), band, arches, pearls, twinkle([0.5, 1.1, 0.9], 0.16));
}

function tophat() {
  const felt = lathe(
    fillet(
      [
        [0, 0.3],
        [0.52, 0.3],
        [0.54, 0],
        [1, 0],
        [1, 0.08],
        [0.6, 0.08],
        [0.59, 0.6],
        [0.68, 1.3],
        [0, 1.32],
      ],
      0.06,
    ),
    32,
  );
  // Bends the brim's sides up: 0.9 * (1 - 0.55) ** 2 = 0.18 at x = 1, and nothing within 0.55 of
  // the middle. The height test keeps the crown, which is wider than that, out of the bend.
  const curled = felt.warp(({ x, y, z }) => [
    x,
    y + (y < 0.2 ? 0.9 * Math.max(0, Math.abs(x) - 0.55) ** 2 : 0),
    z,
  ]);
  const buckle = slab(
    [...rectangle(0, 0, 0.3, 0.34, 0.05), ...rectangle(0, 0, 0.18, 0.22, 0.02)],
    0.05,
    0.015,
  )
    .at(0, 0.25, 0.63)
    .paint(C.gold, 'metal');
  const tip = (t: number) => ({
    move: [0, 0.25 * bump(t, 0.15, 0.75), 0] as V3,
    turn: [14 * bump(t, 0.2, 0.7), 0, -10 * bump(t, 0.15, 0.75)] as V3,
  });
  return joint(
    ORIGIN,
    tip,
    curled.paint('#4b4a6e'),
    lathe(
      fillet(
        [
          [0.59, 0.08],
          [0.625, 0.08],
          [0.62, 0.42],
          [0.58, 0.42],
        ],
        0.015,
      ),
      32,
    ).paint(C.red),
    buckle,
  );
}

function tutu() {
  const ruffles = times(3, (layer) =>
    sheet(84, 3, (u, v) => {
      const out = 1 - v;
      // `out` is 0 at the waist, where each layer has radius 0.42, and 1 at the hem. 5040 degrees
      // make 14 ripples, with six of the 84 columns to each.
      const radius = 0.42 + out * (0.85 - layer * 0.17) * (1 + 0.03 * cos(u * 5040));
      // Lower layers reach further and drop more: at the hem layer 0 falls by 0.5 and layer 2 by
      // 0.16. The 130 degree shift keeps the ripples of stacked layers from lining up.
      const y = 0.03 * layer - out ** 1.4 * (0.5 - layer * 0.17) + 0.075 * out * sin(u * 5040 + layer * 130);
      return [radius * sin(u * 360), y, radius * cos(u * 360)];
    }).paint(
      (_, __, uv) => blend(cycle(['#ff5c9d', '#ff8fbb', '#ffc4da'], layer), C.pink, uv.y * 0.7),
      'leaf',
    ),
  );
  const waist = lathe(
    fillet(
      [
        [0.38, 0],
        [0.45, 0],
        [0.43, 0.24],
        [0.38, 0.24],
        [0.38, 0],
      ],
      0.03,
    ),
    24,
  ).paint('#e63d85');
  const heart = slab(place(HEART, 0, 0.14, 0.12), 0.08, 0.03)
    .at(0, 0, 0.46)
    .paint(C.white);
  return joint(ORIGIN, (t) => ({ turn: [0, 30 * wave(t), 3 * wave(t, 2)] }), ruffles, waist, heart);
}

const costume = (size: number, build: () => Item, elevation = 8): ModelSpec => ({
  size,
  build,
  view: { azimuth: 12, elevation },
});

export const human: ModelSpecs = {
  Bowtie: costume(0.2, bowtie),
  Censored: costume(0.35, censored),
  Googly: costume(0.22, googly),
  Halo: costume(0.3, halo, 26),
  Horns: costume(0.26, horns),
  Mustache: costume(0.2, mustache),
  Tiara: costume(0.22, tiara, 14),
  Tophat: costume(0.34, tophat, 16),
  Tutu: costume(0.75, tutu, 28),
};
