/*
 * Builds nine ornaments and toys and lists them with their size, view and, for some, a loop time
 * in seconds. The builders follow one pattern: make solids, lay flat outlines on them with
 * `decorated` while they are still centred on their own origin, move them into place, and wrap
 * what moves in a `joint`. A joint's pivot is given in the finished model's coordinates, so it has
 * to agree with where its parts were placed. `ears` and `whiskers` are shared by several animals,
 * and the banana is the one model without motion.
 */
import { blob, cushion, limb, lump, sides } from '../kit/blob';
import { along, cos, sin, times, type V3 } from '../kit/math';
import { bump, joint, ORIGIN, rock, stretch, wave } from '../kit/motion';
import { mirrored, oval, path, place, rounded, star, stroke } from '../kit/outlines';
import { blend, C, type Paint } from '../kit/palette';
import { decorated, slab } from '../kit/relief';
import { join } from '../kit/Shape';
import {
  ball,
  box,
  curve,
  drum,
  egg,
  knob,
  lathe,
  leaf,
  loft,
  sheet,
  taper,
  torus,
  tube,
  turned,
} from '../kit/solids';
import type { ModelSpecs } from './ModelSpec';

/** A pair of pointed ears whose bases are at (±x, y). */
const ears = (x: number, y: number, size: number, paint: Paint, inside: Paint) =>
  decorated(slab(rounded(path('M-.5 -.3 .5 -.3 0 .8'), 0.2), 0.5, 0.2).paint(paint), [
    rounded(path('M-.3 0 .3 0 0 .62'), 0.1),
    inside,
  ])
    .scale(size)
    .turnZ(-24)
    .at(x, y)
    .pair();

/**
 * A line one unit long is placed at scale `length`, twice on one side and then mirrored. The
 * offset makes the two start apart as well as splay: for length 0.15 they sit 12 * 0.15 * 0.015 =
 * 0.027 above and below `y`.
 */
const whiskers = (x: number, y: number, length: number) =>
  mirrored(
    [-12, 12].flatMap((turn) => place(stroke('M0 0 1 0', 0.13), x, y + turn * length * 0.015, length, turn)),
  );

/** A ginger cat that holds a clock face; its tail is the pendulum. */
function catClock() {
  const fur = '#ff9a3c';
  const head = decorated(
    egg(0.56, 0.45, 0.3, 24).paint(fur),
    [[-0.11, 0, 0.11].flatMap((x) => stroke(`M${x} .39 ${x * 0.8} .28`, 0.05)), '#c9561a'],
    [oval(0, -0.2, 0.23, 0.15), C.white],
    [mirrored(oval(0.22, 0.07, 0.14, 0.16)), C.white],
    [mirrored(stroke('M0 -.15Q.04 -.32 .14 -.22', 0.025)), C.ink],
    [rounded(path('M-.07 -.09 .07 -.09 0 -.18'), 0.03), C.pink],
    [whiskers(0.28, -0.17, 0.15), C.ink],
  );
  // Sine for x and cosine for y put tick 0 at the top and run clockwise in steps of 30 degrees.
  // Every third tick is larger, which marks 12, 3, 6 and 9.
  const ticks = times(12, (i) =>
    oval(0.33 * sin(i * 30), 0.33 * cos(i * 30), i % 3 ? 0.018 : 0.032, undefined, 8),
  ).flat();
  const dial = join(
    decorated(knob(0.42, 0.1, 24).paint(C.white), [ticks, C.ink]),
    torus(0.43, 0.045).turnX(90).at(0, 0, 0.08).paint(C.teal),
    join(
      tube(
        [
          [0, 0, 0.12],
          [-0.16, 0.11, 0.12],
        ],
        0.025,
      ),
      tube(
        [
          [0, 0, 0.12],
          [0.2, 0.2, 0.12],
        ],
        0.02,
      ),
    ).paint(C.ink),
    ball(0.045, 8).at(0, 0, 0.13).paint(C.red),
  );
  // The first point is also the pivot of the tail's joint below, so the tail swings from its root;
  // move both together.
  const tail = tube(
    [
      [0, -0.3, 0],
      [0, -0.75, 0],
      [0.08, -1, 0],
      [0.3, -1.02, 0],
      [0.36, -0.82, 0],
    ],
    0.075,
    8,
    14,
  );
  // The pupils are separate solids because they slide from side to side, which outlines laid on
  // the head cannot do. They are not children of the head: their height 0.92 is the eye's 0.07
  // plus the head's 0.85, so a change to either has to be repeated there.
  return [
    join(head, ears(0.33, 0.33, 0.32, fur, C.blush)).at(0, 0.85, 0.06),
    egg(0.56, 0.58, 0.26, 18).paint(fur),
    dial.at(0, 0, 0.17),
    join(egg(0.13, 0.11, 0.12, 10).at(0.44, 0.24, 0.22), egg(0.15, 0.11, 0.14, 10).at(0.3, -0.52, 0.14))
      .pair()
      .paint(C.white),
    joint(
      [0, 0.92, 0],
      (t) => ({ move: [0.045 * wave(t, 1, 0.1), 0, 0] }),
      egg(0.06, 0.1, 0.045, 10).at(0.21, 0.92, 0.34).pair().paint(C.ink),
    ),
    joint(
      [0, -0.3, 0],
      rock(20),
      tail.paintFaces((_, __, uv) => (Math.floor(uv.y * 9) % 2 ? '#c9561a' : fur)),
    ),
  ];
}

function daruma() {
  const body = lathe(
    curve(
      [
        [0, 0],
        [0.5, 0.06],
        [0.82, 0.45],
        [0.8, 0.95],
        [0.66, 1.4],
        [0.38, 1.69],
        [0, 1.77],
      ],
      20,
    ),
    30,
  ).paint(C.red);
  const face = path(
    'M0 1.46C.3 1.56 .56 1.4 .56 1.12C.56 .82 .3 .7 0 .7C-.3 .7 -.56 .82 -.56 1.12C-.56 1.4 -.3 1.56 0 1.46',
  );
  const robe = [
    stroke('M.2 .58Q.25 .38 .17 .17', 0.09),
    stroke('M.42 .64Q.5 .42 .37 .2', 0.08),
    stroke('M.62 .76Q.7 .54 .58 .32', 0.06),
  ].flat();
  // The outlines go from back to front. The white eye of radius 0.135 over the ink one of 0.155
  // leaves a dark ring 0.02 wide, and the pupil has to come after both.
  const painted = decorated(
    body,
    [[...mirrored(robe), ...oval(0, 0.4, 0.08, 0.16)], C.gold],
    [face, C.cream],
    [mirrored(oval(0.25, 1.14, 0.155)), C.ink],
    [mirrored(oval(0.25, 1.14, 0.135)), C.white],
    [
      [
        ...mirrored(oval(0.24, 1.14, 0.075)),
        ...mirrored(path('M.06 1.29Q.2 1.5 .48 1.36Q.42 1.3 .34 1.33Q.2 1.36 .06 1.29')),
        ...mirrored(path('M.04 .95Q.24 1.01 .44 .9Q.4 .78 .27 .79Q.24 .92 .04 .95')),
      ],
      C.ink,
    ],
    [stroke('M-.13 .81Q0 .89 .13 .81', 0.045), C.red],
  );
  // The nose shares the body's joint so that it rocks along. It is centred close to the surface,
  // where the body's radius is about 0.8.
  return joint([0, 0.6, 0], rock(11), painted, egg(0.075, 0.085, 0.07, 10).at(0, 1.02, 0.79).paint(C.cream));
}

function flamingo() {
  const body = blob(
    0.15,
    22,
    lump([0, 1.25, 0], 0.46, 0.31, 0.28),
    limb([-0.25, 1.27, 0], [-0.72, 1.2, 0], 0.19, 0.04),
  );
  const wing = cushion(
    path(
      'M.3 0C.3 .25 -.1 .26 -.55 .1Q-.45 .02 -.36 0Q-.4 -.04 -.46 -.08Q-.3 -.12 -.2 -.1L-.27 -.17C0 -.24 .3 -.2 .3 0',
    ),
    0.16,
    20,
  ).paint('#ff4f8e');
  // The fourth power keeps the thickening close to the body: the radius is 0.175 at the root,
  // already 0.091 halfway, and 0.085 at the head.
  const neck = tube(
    [
      [0.28, 1.27, 0],
      [0.56, 1.45, 0],
      [0.47, 1.75, 0],
      [0.27, 2.02, 0],
      [0.32, 2.26, 0],
      [0.52, 2.3, 0],
    ],
    (t) => 0.085 + 0.09 * (1 - t) ** 4,
    10,
    22,
  );
  const beak = tube(
    [
      [0.62, 2.28, 0],
      [0.78, 2.22, 0],
      [0.84, 2.03, 0],
    ],
    taper(0.1, 0.025),
    10,
    8,
  ).paintFaces((_, __, uv) => (uv.y > 0.5 ? C.ink : C.cream));
  // The bird looks along +X, so this eye is on its +Z side. The head is later joined with a copy
  // flipped in z, which supplies the other eye.
  const head = decorated(
    egg(0.17, 0.145, 0.13).paint(C.pink),
    [oval(0.03, 0.03, 0.055), C.white],
    [oval(0.04, 0.03, 0.032), C.ink],
  );
  const legs = join(
    tube(
      [
        [0, 1.05, 0.06],
        [0, 0.05, 0.06],
      ],
      0.032,
    ),
    ball(0.05, 8).at(0, 0.55, 0.06),
    tube(
      [
        [0, 1.05, -0.08],
        [-0.36, 0.7, -0.08],
      ],
      0.032,
    ),
    tube(
      [
        [-0.36, 0.7, -0.08],
        [0.18, 0.6, -0.08],
      ],
      0.032,
    ),
    egg(0.06, 0.11, 0.05, 8).at(0.2, 0.53, -0.08),
    egg(0.14, 0.035, 0.09, 10).at(0.06, 0.08, 0.06),
  );
  // Neck, beak and head share one joint near the neck's root, so they cannot come apart when the
  // neck turns.
  return [
    body.paint(C.pink),
    join(wing.at(-0.04, 1.28, 0.24), wing.at(-0.04, 1.28, -0.24)),
    legs.paint(C.coral),
    drum(0.36, 0.07).paint(C.mint),
    joint(
      [0.3, 1.27, 0],
      (t) => ({ turn: [0, 14 * wave(t), -7 * bump(t, 0.2, 0.8)] }),
      neck.paint(C.pink),
      beak,
      join(head, head.scale(1, 1, -1)).at(0.52, 2.3),
    ),
  ];
}

function lavaLamp() {
  // Wax colour by height: the first colour up to y = 0.6, then towards yellow, which is reached at
  // about y = 1.5.
  const hot = ({ y }: { y: number }) => blend('#ff5a1f', C.yellow, (y - 0.6) * 1.1);
  // A blob of wax that bobs and stretches about its own centre, with the stretch running at twice
  // the rate of the bob. It is moved before it is painted, so its colour comes from its resting
  // height. The highest drop rises to 1.38 + 0.22 and is 0.115 tall above its centre, so its top
  // stays near 1.72, below the bottle's neck at 1.8.
  const drop = (y: number, radius: number, x: number, amplitude: number, phase: number) =>
    joint(
      [x, y, 0],
      (t) => ({
        move: [0, amplitude * wave(t, 1, phase), 0],
        scale: stretch(0.18 * wave(t, 2, phase + 0.25)),
      }),
      egg(radius, radius * 1.15, radius)
        .at(x, y, 0.03)
        .paint(hot, 'glow'),
    );
  // The liquid's wall repeats this profile 0.01 further in, for example 0.38 against 0.39, and
  // lists it from top to bottom instead. Change the two together, or the wall will show through
  // the glass.
  const bottle = lathe(
    curve(
      [
        [0.37, 0.66],
        [0.39, 0.85],
        [0.31, 1.35],
        [0.2, 1.8],
      ],
      8,
    ),
    24,
  );
  return [
    turned(
      [
        [0.42, 0],
        [0.42, 0.05],
        [0.2, 0.36],
        [0.39, 0.68],
      ],
      0.04,
      24,
    ).paint(C.silver, 'metal'),
    turned(
      [
        [0.215, 1.78],
        [0.14, 2.08],
      ],
      0.04,
      20,
    ).paint(C.silver, 'metal'),
    // The bottle's inner back wall is the coloured liquid behind the wax.
    loft(
      curve(
        [
          [0.19, 1.8],
          [0.3, 1.35],
          [0.38, 0.85],
          [0.36, 0.66],
        ],
        8,
      ).map(([r, y]) => along(24, (u): V3 => [r * sin(u * 360), y, r * cos(u * 360)])),
    ).paint(({ y }) => blend('#e03a9a', '#5a2bd0', y - 0.7), 'glow'),
    bottle.paint('#e9b8ff', 'glass', 0.16),
    blob(0.12, 14, lump([0, 0.7, 0], 0.31, 0.12, 0.31), lump([0.08, 0.86, 0.04], 0.11)).paint(hot, 'glow'),
    drop(1.15, 0.15, -0.08, 0.22, 0),
    drop(1.38, 0.1, 0.08, 0.22, 0.4),
    drop(1.35, 0.06, -0.05, 0.3, 0.22),
  ];
}

function luckyCat() {
  // The arm on the -X side is part of the body because it does not move. The waving arm is built
  // apart so that it can have a joint.
  const body = blob(
    0.14,
    24,
    lump([0, 0.5, 0], 0.58, 0.55, 0.48),
    sides((s) => [lump([s * 0.4, 0.24, 0.1], 0.26), lump([s * 0.33, 0.1, 0.42], 0.17, 0.12, 0.18)]).flat(),
    limb([-0.46, 0.8, 0.15], [-0.25, 0.66, 0.52], 0.15, 0.13),
  );
  const head = decorated(
    egg(0.6, 0.48, 0.48, 24).paint(C.white),
    [oval(-0.22, 0.31, 0.15, 0.09), C.orange],
    [mirrored(stroke('M.13 .04Q.24 .19 .35 .04', 0.05)), C.ink],
    [mirrored(stroke('M0 -.1Q.05 -.27 .16 -.17', 0.032)), C.ink],
    [rounded(path('M-.07 -.03 .07 -.03 0 -.12'), 0.03), C.coral],
    [whiskers(0.3, -0.12, 0.17), C.red],
  );
  const coin = decorated(slab(oval(0, 0, 0.17, 0.27, 20), 0.08, 0.035).paint(C.gold, 'metal'), [
    place(star(5, 0.13, 0.06), 0, -0.03),
    C.red,
    'gloss',
  ]);
  // The paw's pads are drawn around the ball's own centre, then the ball is moved to the end of
  // the arm. The outer toes sit 0.03 lower than the middle one, which gives an arc.
  const arm = join(
    tube(
      [
        [0.45, 0.72, 0.1],
        [0.72, 0.92, 0.18],
        [0.76, 1.3, 0.24],
      ],
      0.15,
      12,
    ).paint(C.white),
    decorated(ball(0.185).paint(C.white), [
      [
        ...oval(0, -0.04, 0.07, 0.055, 10),
        ...[-1, 0, 1].flatMap((i) => oval(i * 0.075, 0.085 - Math.abs(i) * 0.03, 0.03, undefined, 8)),
      ],
      C.pink,
    ]).at(0.76, 1.36, 0.28),
  );
  // The arm turns about the shoulder by 20 - 20 * wave, so for a wave between -1 and 1 it goes
  // from 0 to 40 degrees and does not tip the other way.
  return [
    body.paint(C.white),
    join(head, ears(0.35, 0.36, 0.32, C.white, C.red)).at(0, 1.33, 0.06),
    torus(0.41, 0.06).turnX(10).at(0, 0.94, 0.04).paint(C.red),
    ball(0.1, 12).at(0.04, 0.82, 0.52).paint(C.gold, 'metal'),
    coin.turnZ(14).at(-0.08, 0.42, 0.53),
    tube(
      [
        [0, 0.2, -0.4],
        [0.15, 0.3, -0.62],
        [0.2, 0.6, -0.6],
      ],
      0.09,
    ).paint(C.orange),
    joint([0.5, 0.8, 0.1], (t) => ({ turn: [20 - 20 * wave(t, 1, 0.25), 0, 0] }), arm),
  ];
}

function piggyBank() {
  // The nested calls cover both signs of x and z, and `flat` turns the result into one list of
  // four legs. Each ends at y = 0.14 with radius 0.14, so the feet reach the ground at 0.
  const legs = sides((x) =>
    sides((z) => limb([x * 0.32, 0.4, z * 0.38], [x * 0.34, 0.14, z * 0.4], 0.18, 0.14)),
  ).flat();
  const body = blob(0.12, 26, lump([0, 0.75, 0], 0.68, 0.6, 0.8), legs).paint('#ff9dbb');
  const snout = decorated(knob(0.24, 0.22).scale(1.1, 0.85, 1).paint(C.pink), [
    mirrored(oval(0.085, 0, 0.04, 0.07, 10)),
    C.wine,
  ]);
  const coin = decorated(slab(oval(0, 0, 0.2, 0.2, 20), 0.06, 0.02).paint(C.gold, 'metal'), [
    star(5, 0.14, 0.065),
    C.orange,
  ]);
  // The ears are made at y = 0 so that `turnX` tilts them about their bases before they are
  // lifted. The coin has a star on one face, and the copy flipped in z supplies the back. Turned
  // by 75 degrees it lies nearly along the slot, and its lower edge, 1.52 - 0.2 = 1.32 at rest,
  // dips into the slot as it moves down.
  return [
    decorated(
      body,
      [mirrored(oval(0.44, 0.72, 0.08, 0.06)), C.pink],
      [mirrored(oval(0.27, 0.94, 0.06, 0.075)), C.ink],
      [mirrored(oval(0.26, 0.97, 0.02, 0.02, 8)), C.white],
    ),
    snout.at(0, 0.68, 0.7),
    ears(0.36, 0, 0.27, '#ff9dbb', C.pink).turnX(22).at(0, 1.2, 0.38),
    box(0.09, 0.06, 0.5).at(0, 1.325, -0.05).paint(C.wine),
    tube(
      along(10, (t): V3 => [0.09 * sin(t * 560), 0.9 + 0.09 * cos(t * 560), -0.74 - t * 0.26]),
      0.035,
      6,
      20,
    ).paint(C.pink),
    joint(
      [0, 1.55, -0.05],
      (t) => ({ move: [0, 0.1 * wave(t, 1, 0.1), 0] }),
      join(coin, coin.scale(1, 1, -1))
        .turnY(75)
        .at(0, 1.52, -0.05),
    ),
  ];
}

function pinWheel() {
  const paints = [C.red, C.yellow, C.green, C.sky, C.purple, C.pink];
  const vanes = paints.map((paint, i) => {
    // A triangle of paper whose outer corner is curled back to the pin.
    const vane = sheet(3, 12, (u, v) => {
      // Zero at both ends of `v`, so the sheet leaves the centre and comes back to it. `abs` keeps
      // a rounding error below zero out of the fractional power, which would give NaN.
      const amplitude = Math.abs(sin(v * 180)) ** 0.8;
      const angle = -62 * u * (1 - v) + 12 * v;
      const radius = amplitude * (0.8 - 0.3 * u * (0.4 + v));
      // Depth grows from 0 to 0.2 along `v`, so the returning half passes in front of the outgoing
      // one and ends just behind the pin at 0.21.
      return [radius * sin(angle - u * 12), radius * cos(angle - u * 12), 0.2 * (0.5 - 0.5 * cos(v * 180))];
    });
    return vane.paint((_, __, uv) => blend(paint, C.white, uv.y > 0.5 ? 0.3 : 0), 'leaf').turnZ(i * 60);
  });
  // The stick stands at z = -0.07, behind the vanes, and stays outside the joint. A turn of -360 *
  // t is one whole turn for t from 0 to 1, so the loop has no seam.
  return [
    tube(
      [
        [0, -1.45, -0.07],
        [0, 0.05, -0.07],
      ],
      0.04,
      8,
      14,
    ).paintFaces((_, __, uv) => (Math.floor(uv.y * 9) % 2 ? C.white : C.red)),
    turned(
      [
        [0.26, 0],
        [0.22, 0.1],
        [0.07, 0.16],
      ],
      0.04,
    )
      .at(0, -1.52, -0.07)
      .paint(C.tan, 'matt'),
    joint(
      ORIGIN,
      (t) => ({ turn: [0, 0, -360 * t] }),
      vanes,
      egg(0.1, 0.1, 0.07).at(0, 0, 0.21).paint(C.gold, 'metal'),
    ),
  ];
}

function tanuki() {
  const [fur, dark] = ['#a8693a', '#43291f'];
  const body = decorated(
    egg(0.62, 0.62, 0.55, 22).paint(fur),
    [oval(0, -0.06, 0.42, 0.43, 24), C.cream],
    [oval(0, -0.2, 0.03, 0.03, 8), fur],
  );
  const head = decorated(
    egg(0.54, 0.43, 0.44, 22).paint(fur),
    [mirrored(path('M.07 .06C.1 .24 .34 .22 .44 -.02C.46 -.2 .16 -.22 .07 .06')), dark],
    [mirrored(oval(0.22, 0.04, 0.085)), C.white],
    [mirrored(oval(0.21, 0.04, 0.05)), C.ink],
  );
  const muzzle = decorated(egg(0.19, 0.14, 0.17).paint(C.cream), [
    mirrored(stroke('M0 0Q.03 -.09 .1 -.04', 0.022)),
    C.ink,
  ]);
  // 2400 degrees per unit of radius gives one light and dark ring every 0.15, so nearly four rings
  // fit within the brim's 0.56.
  const hat = lathe(
    curve(
      [
        [0, 0],
        [0.5, -0.06],
        [0.56, -0.04],
        [0.3, 0.12],
        [0, 0.28],
      ],
      12,
    ),
    20,
  ).paint(({ x, z }) => blend(C.tan, '#f5d68a', 0.5 + 0.5 * sin(Math.hypot(x, z) * 2400)), 'matt');
  // Bushy in the middle: the radius is 0.12 at the root, 0.23 just past halfway and about 0.16 at
  // the tip.
  const tail = tube(
    [
      [0.2, 0.25, -0.3],
      [0.62, 0.3, -0.42],
      [0.88, 0.66, -0.4],
    ],
    (t) => 0.12 + 0.11 * sin(t * 160),
    10,
    10,
  );
  const bottle = decorated(
    lathe(
      curve(
        [
          [0, 0],
          [0.15, 0.03],
          [0.17, 0.2],
          [0.06, 0.38],
          [0.085, 0.47],
          [0, 0.47],
        ],
        14,
      ),
      14,
    ).paint(C.white),
    [oval(0, 0.17, 0.07), C.red],
  );
  // The face, ears, hat and leaf are placed around the head's centre and then lifted as one. On
  // the tail, the band from 0.8 to 0.933 would be fur; the test against 0.9 cuts it short to make
  // the dark tip longer.
  return [
    body.at(0, 0.66),
    join(
      egg(0.2, 0.13, 0.26, 10).at(0.3, 0.1, 0.2),
      tube(
        [
          [0.45, 0.98, 0.1],
          [0.62, 0.78, 0.22],
          [0.55, 0.62, 0.4],
        ],
        0.115,
      ),
    )
      .pair()
      .paint(dark),
    bottle.at(-0.62, 0.16, 0.46),
    join(
      head,
      muzzle.at(0, -0.14, 0.36),
      egg(0.065, 0.05, 0.05, 10).at(0, -0.07, 0.52).paint(C.ink),
      decorated(egg(0.16, 0.17, 0.08, 12).paint(dark), [oval(0, 0, 0.08, 0.09, 10), C.tan])
        .at(0.39, 0.34, 0.08)
        .pair(),
      hat.scale(1.1).turnX(-58).at(0, 0.26, -0.3),
      leaf(0.36, 0.22, 50).turnZ(-15).at(0, 0.38, 0.1).paint(C.lime),
    ).at(0, 1.45, 0.05),
    joint(
      [0.2, 0.25, -0.3],
      (t) => ({ turn: [0, 14 * wave(t, 2), 6 * wave(t, 2)] }),
      tail.paintFaces((_, __, uv) => (Math.floor(uv.y * 7.5) % 2 || uv.y > 0.9 ? dark : fur)),
    ),
  ];
}

/** Half peeled. */
function banana() {
  // Wraps the upright banana round an axis at x = 1.7, with height becoming an angle of 33 degrees
  // per unit. At radius 1.7 that is an arc of about 0.98, so lengths along the middle are nearly
  // kept. Height 1.15 gives an angle of 0 and lands at y = 0.
  const bend = ({ x, y, z }: { x: number; y: number; z: number }): V3 => [
    1.7 - (1.7 - x) * cos(y * 33 - 38),
    (1.7 - x) * sin(y * 33 - 38),
    z,
  ];
  const fruit = lathe(
    curve(
      [
        [0.2, 0.9],
        [0.21, 1.5],
        [0.17, 1.9],
        [0.09, 2.08],
        [0, 2.12],
      ],
      10,
    ),
    12,
  ).paint('#fff2c8', 'matt');
  const skin = lathe(
    curve(
      [
        [0, -0.22],
        [0.06, -0.2],
        [0.065, -0.04],
        [0.17, 0.16],
        [0.255, 0.55],
        [0.265, 1.2],
      ],
      15,
    ),
    10,
  ).paint(({ y }) => (y < -0.12 ? C.brown : blend(C.lime, C.yellow, y * 5 + 0.3)));
  // Radius and height along one strip of peel: it starts just inside the skin's rim, which hides
  // the seam, rises over the edge and hangs down outside.
  const spine = curve(
    [
      [0.25, 1.1],
      [0.29, 1.3],
      [0.45, 1.38],
      [0.62, 1.2],
      [0.68, 0.9],
      [0.76, 0.68],
    ],
    12,
  );
  const strip = (inset: number) =>
    spine.map(([r, y], i) =>
      along(4, (u): V3 => {
        // Half the strip's width, from 0.215 at the skin to 0.005 at the tip. The 12 has to match
        // the step count of `spine`: an index above it would take the root of a negative number.
        const half = 0.21 * Math.sqrt(1 - (i / 12) ** 2.5) + 0.005;
        // The squared term sets the edges back so that the strip is rounded like the skin. `inset`
        // fades to 0 at both edges, where the two layers meet, and its direction turns with `i`:
        // towards the fruit at first, up at i = 6 and outwards at i = 12, following the side of
        // the peel that faced the fruit.
        return [
          (u * 2 - 1) * half,
          y + inset * sin(u * 180) * sin(i * 15),
          r - (0.08 - i * 0.004) * (u * 2 - 1) ** 2 + inset * sin(u * 180) * -cos(i * 15),
        ];
      }),
    );
  const peel = join(
    loft(strip(0)).paint(C.yellow, 'leaf'),
    loft(strip(0.035)).paint(
      (_, __, uv) => blend('#fff0b8', C.yellow, Math.abs(uv.x - 0.5) * 3 - 0.4),
      'leaf',
    ),
  );
  // Everything is built upright around the Y axis, because `ring` repeats the strip around it. The
  // bend comes after the join so that fruit, skin and peel curve together.
  return join(fruit, skin, peel.turnY(15).ring(4)).warp(bend).turnZ(-14);
}

export const lucky: ModelSpecs = {
  'Cat Clock': { size: 0.7, seconds: 2, build: catClock, view: { azimuth: 10, elevation: 4 } },
  Daruma: { size: 0.4, build: daruma, view: { azimuth: 10, elevation: 6 } },
  Flamingo: { size: 1.1, seconds: 5, build: flamingo, view: { azimuth: 10 } },
  'Lava Lamp': { size: 0.55, seconds: 8, build: lavaLamp, view: { elevation: 8 } },
  'Lucky Cat': { size: 0.48, seconds: 1.6, build: luckyCat, view: { azimuth: 8, elevation: 6 } },
  'Piggy Bank': { size: 0.42, build: piggyBank, view: { azimuth: 42 } },
  'Pin Wheel': { size: 0.65, seconds: 2.5, build: pinWheel, view: { azimuth: 10, elevation: 5 } },
  Tanuki: { size: 0.55, build: tanuki, view: { azimuth: 10, elevation: 6 } },
  Banana: { size: 0.45, build: banana, view: { azimuth: 0, elevation: 8 } },
};
