/*
 * Builds the emoji models, most of them a solid body with flat features laid on its surface.
 * Joints add the movement: a beat, a hop, a sway or a breath, with smaller parts nested where they
 * must follow a larger one. Paths are drawn with y pointing up, so mouths have negative
 * coordinates and eyes positive ones.
 */
import { blob, cushion, limb, lump } from '../kit/blob';
import { along, cos, sin, type V3 } from '../kit/math';
import { breathe, bump, hop, hover, type Item, joint, type Motion, ORIGIN, pulse, wave } from '../kit/motion';
import { BOLT, HEART, mirrored, oval, path, place, rounded, star, stroke } from '../kit/outlines';
import { blend, C } from '../kit/palette';
import { type Decal, decals, decorated, slab } from '../kit/relief';
import { join } from '../kit/Shape';
import { box, curve, egg, lathe, torus, tube } from '../kit/solids';
import { twinkle } from './game';
import type { ModelSpec, ModelSpecs } from './ModelSpec';

const DARK = '#4a2410';

/**
 * The paint depends on height, from orange at the chin to yellow, which it reaches at about y =
 * 0.43. Later features lie over earlier ones, so a mouth comes before its teeth and tongue.
 */
const face = (...features: Decal[]) =>
  decorated(
    egg(1, 1, 0.72, 32).paint(({ y }) => blend('#ffa41f', '#ffd633', 0.7 + y * 0.7)),
    ...features,
  );

const LAUGH: Decal[] = [
  [path('M-.6 -.1Q0 -.2 .6 -.1C.6 -.9 -.6 -.9 -.6 -.1', 8), DARK],
  [path('M-.53 -.16Q0 -.24 .53 -.16Q.52 -.26 .48 -.32Q0 -.4 -.48 -.32Q-.52 -.26 -.53 -.16'), C.white],
  [path('M-.27 -.61Q0 -.42 .27 -.61Q0 -.74 -.27 -.61'), C.coral],
];

/**
 * A strong beat is followed at once by a weaker one, together 0.45 of the loop. The phase is not
 * wrapped, so above 0.55 the second beat would be cut off by the end of the loop.
 */
const heartbeat =
  (phase = 0): Motion =>
  (t) => ({ scale: 1 + 0.16 * bump(t, phase, phase + 0.2) + 0.1 * bump(t, phase + 0.2, phase + 0.45) });

function hundred() {
  // The cosine added to x slants the ellipse, moving its top 0.07 to the right and its bottom as
  // far left. The first and last points coincide, which closes the ring.
  const zero = (x: number, y: number) =>
    tube(
      along(16, (t): V3 => [x + 0.24 * sin(t * 360) + 0.07 * cos(t * 360), y + 0.46 * cos(t * 360), 0]),
      0.115,
      10,
      28,
    );
  const line = (...points: V3[]) => tube(points, 0.115, 10);
  const digits = join(
    line([-0.98, 0.22, 0], [-0.7, 0.46, 0]),
    line([-0.7, 0.46, 0], [-0.84, -0.44, 0]),
    zero(-0.18, 0.05),
    zero(0.6, 0.12),
  );
  const rules = join(
    tube(
      [
        [-0.9, -0.78, 0],
        [0, -0.66, 0],
        [0.85, -0.62, 0],
      ],
      0.08,
    ),
    tube(
      [
        [-0.55, -1.02, 0],
        [0, -0.93, 0],
        [0.62, -0.9, 0],
      ],
      0.08,
    ),
  );
  // The pivot lies near the lower underline, so the hop starts from the ground.
  return joint([0, -1, 0], hop(0.15), join(digits, rules).turnZ(5).paint(C.red));
}

function heartEyes() {
  const heart = cushion(place(HEART, 0, 0, 0.34), 0.22, 16).paint('#f5224d');
  // Each heart is turned outwards and slightly up to follow the curve of the face. The pivot is
  // close to its own centre, so it beats in place, and nesting in the face's joint lets it hover
  // along.
  const eyes = [-1, 1].map((s) =>
    joint(
      [s * 0.42, 0.3, 0.64],
      heartbeat(),
      heart
        .turnZ(s * -14)
        .turnY(s * 20)
        .turnX(-12)
        .at(s * 0.42, 0.3, 0.66),
    ),
  );
  return joint(
    ORIGIN,
    hover(0.06, 8),
    face(
      [path('M-.46 -.26Q0 -.38 .46 -.26C.4 -.84 -.4 -.84 -.46 -.26'), DARK],
      [path('M-.22 -.6Q0 -.46 .22 -.6Q0 -.7 -.22 -.6'), C.coral],
    ),
    eyes,
  );
}

function laughCry() {
  // The tip of the tear is at the origin and the drop hangs below, so turning it swings the drop
  // outwards from the corner of the eye.
  const tear = lathe(
    curve(
      [
        [0, -0.62],
        [0.17, -0.55],
        [0.2, -0.38],
        [0.1, -0.16],
        [0, 0],
      ],
      12,
    ),
    14,
  ).paint(C.sky);
  const tears = [-1, 1].map((s) =>
    joint([s * 0.6, 0.12, 0.58], pulse(0.1, 4), tear.turnZ(s * 38).at(s * 0.6, 0.14, 0.6)),
  );
  const squint = mirrored([
    ...stroke('M.18 .2Q.38 .44 .58 .18', 0.1),
    ...stroke('M.26 .66Q.46 .66 .6 .5', 0.06),
  ]);
  // One sway and six bounces fit the loop. Adding 1 to the wave keeps the bounce from dipping
  // below the rest position.
  return joint(
    [0, -0.3, 0],
    (t) => ({ turn: [0, 0, 12 * wave(t)], move: [0, 0.03 * (1 + wave(t, 6)), 0] }),
    face(...LAUGH, [squint, DARK]),
    tears,
  );
}

function poop() {
  const tiers = [
    lump([0, 0.3, 0], 1, 0.34, 0.85),
    lump([0.02, 0.76, 0], 0.77, 0.3, 0.68),
    lump([-0.02, 1.17, 0], 0.5, 0.25, 0.46),
  ];
  // The narrowing tiers and two tapering limbs melt into one surface. The limbs share the point
  // (0.06, 1.52), so the curled tip has no gap.
  const swirl = blob(
    0.07,
    27,
    tiers,
    limb([0, 1.3, 0], [0.06, 1.52, 0], 0.27, 0.16),
    limb([0.06, 1.52, 0], [0.25, 1.72, 0], 0.15, 0.06),
  ).paint('#96582c');
  const eye = decorated(egg(0.19, 0.23, 0.1, 16).paint(C.white), [oval(-0.02, 0, 0.09, 0.12), C.ink])
    .turnY(16)
    .at(0.28, 0.82, 0.63);
  return joint(
    ORIGIN,
    breathe(0.06, 2),
    decorated(swirl, [path('M-.38 .42Q0 .35 .38 .42C.3 .08 -.3 .08 -.38 .42'), C.white]),
    eye.pair(),
  );
}

function trophy() {
  // The profile climbs the outside, crosses the lip at 1.85 and returns inside to the axis at 1.1,
  // which makes the cup hollow. It starts at 0.34, just below the top of the base at 0.36, so no
  // gap shows.
  const cup = lathe(
    [
      [0.4, 0.34],
      ...curve(
        [
          [0.38, 0.4],
          [0.13, 0.52],
          [0.1, 0.76],
          [0.42, 1],
          [0.6, 1.4],
          [0.64, 1.85],
        ],
        18,
      ),
      [0.58, 1.85],
      [0.5, 1.35],
      [0, 1.1],
    ],
    24,
  ).paint(C.gold, 'metal');
  const handle = tube(
    [
      [0.58, 1.68, 0],
      [0.92, 1.7, 0],
      [0.94, 1.35, 0],
      [0.46, 1.06, 0],
    ],
    0.06,
    8,
    14,
  );
  // The cup, its handles and its stars turn together, while the base and the twinkle stay still.
  return [
    decorated(box(1, 0.36, 0.9, 0.06).paint(C.brown), [
      rounded(path('M-.28 -.08 .28 -.08 .28 .08 -.28 .08'), 0.03),
      C.gold,
      'metal',
    ]).at(0, 0.18),
    joint(
      ORIGIN,
      (t) => ({ turn: [0, 22 * wave(t), 0] }),
      cup,
      join(handle.pair(), torus(0.61, 0.055).at(0, 1.85), torus(0.12, 0.05, 14).at(0, 0.7)).paint(
        C.gold,
        'metal',
      ),
      decals(cup, [place(star(5, 0.27, 0.125), 0, 1.42), C.white, 'gloss']).bothSides(),
    ),
    twinkle([0.72, 0.72, 0.3], 0.17),
  ];
}

function twoHearts() {
  const heart = cushion(HEART, 0.9, 24);
  // The second heart starts at 0.45, just as the first one finishes, so the two beat in turn.
  return [
    joint(ORIGIN, heartbeat(), heart.turnZ(10).paint('#ff3d84')),
    joint([1.05, 1.25, 0], heartbeat(0.45), heart.scale(0.58).turnZ(-16).at(1.05, 1.25).paint('#ff8ab5')),
  ];
}

const symbol = (build: () => Item, seconds = 2): ModelSpec => ({
  size: 0.5,
  seconds,
  build,
  view: { azimuth: 10, elevation: 6 },
});

/**
 * The bolt is two slabs of one outline: the orange one is wider but shallower, so it shows as a
 * rim around the yellow. Its scale flickers only between 0.5 and 0.9 of the loop, on top of the
 * hover.
 */
export const emoji: ModelSpecs = {
  '100 Emoji': symbol(hundred),
  'Grin Emoji': symbol(() =>
    joint([0, -1, 0], hop(0.25), face(...LAUGH, [mirrored(oval(0.32, 0.3, 0.11, 0.19)), DARK])),
  ),
  'Heart Eyes Emoji': symbol(heartEyes),
  'Laugh Cry Emoji': symbol(laughCry, 2.5),
  'Lightning Emoji': symbol(() =>
    joint(
      ORIGIN,
      (t) => ({ ...hover(0.05)(t), scale: 1 + 0.08 * bump(t, 0.5, 0.9) * wave(t, 5) }),
      slab(BOLT, 0.34, 0.05, 0, 2).paint('#ffdd33'),
      slab(BOLT, 0.24, 0.07, 0.06).paint(C.orange),
    ),
  ),
  'Poop Emoji': symbol(poop),
  'Trophy Emoji': symbol(trophy, 4),
  'Two Hearts Emoji': symbol(twoHearts),
};
