/*
 * Builds the audio models of the catalog from simple solids, each in units of its own, since the
 * size in its spec sets the real extent later. Still parts are joined and painted, while moving
 * parts hang on joints that take a pivot and a motion over a loop t from 0 to 1. Parts keep the
 * coordinates of the whole model, so a moving part and its pivot have to be shifted together. The
 * horn speaker and the phonograph share one flared horn.
 */
import { along, cos, sin, times, type V2, type V3 } from '../kit/math';
import { breathe, joint, pulse, spin, wave } from '../kit/motion';
import { letters, oval, path, place, rectangle } from '../kit/outlines';
import { blend, C, type Paint } from '../kit/palette';
import { decals, decorated, slab } from '../kit/relief';
import { join } from '../kit/Shape';
import { ball, box, drum, egg, fillet, knob, lathe, torus, tube, turned } from '../kit/solids';
import type { ModelSpecs } from './ModelSpec';

/** A loudspeaker chassis of radius 1 that faces +Z. */
const driver = (rim: Paint) =>
  join(
    lathe(
      [
        [0.95, 0.14],
        [0.8, 0.18],
        [0.72, 0.1],
        [0.3, 0.02],
      ],
      20,
    ).paint(C.ink),
    torus(0.97, 0.11, 20, 6).at(0, 0.1).paint(rim),
    egg(0.33, 0.22, 0.33, 12).at(0, 0.04).paint(C.silver),
  ).turnX(90);

/**
 * The shape is scaled about its own origin before it goes to `at`, which is also the pivot, so the
 * note sways about its own middle. It sways twice for each time it bobs, and the bob grows with
 * the size.
 */
const note = (at: V3, size: number, paint: Paint, phase = 0) =>
  joint(
    at,
    (t) => ({ move: [0, size * 0.2 * wave(t, 1, phase), 0], turn: [0, 0, 14 * wave(t, 2, phase)] }),
    join(
      egg(0.27, 0.21, 0.14, 12).turnZ(20).at(-0.2, -0.35),
      tube(
        [
          [0.02, -0.3, 0],
          [0.02, 0.5, 0],
        ],
        0.06,
      ),
      tube(
        [
          [0.02, 0.5, 0],
          [0.2, 0.33, 0],
          [0.36, 0.2, 0],
          [0.34, 0, 0],
        ],
        0.07,
      ),
    )
      .scale(size)
      .at(...at)
      .paint(paint),
  );

/**
 * Corners are rounded while the points are still flat; only then do they get z = 0 and become a
 * tube.
 */
const bar = (points: V2[], radius: number) =>
  tube(
    fillet(points, 0.14, 3).map(([x, y]): V3 => [x, y, 0]),
    radius,
    8,
    24,
  );

function boombox() {
  // Decals are listed from back to front: the dark strip before its lit bars, the silver door
  // before its window. The 13 bars step by 0.125 from x = -0.75 to 0.75, so they stay inside the
  // strip, which reaches 0.9 to either side.
  const body = decorated(
    box(2.2, 1.15, 0.6, 0.14).paint(C.red),
    [rectangle(0, 0.36, 1.8, 0.17), C.ink],
    [times(13, (i) => rectangle((i - 6) * 0.125, 0.36, 0.07, 0.09, 0.001)).flat(), C.mint, 'glow'],
    [rectangle(0, -0.12, 0.5, 0.5, 0.06), C.silver],
    [rectangle(0, -0.08, 0.4, 0.24), C.ink],
    [[...oval(-0.1, -0.08, 0.05), ...oval(0.1, -0.08, 0.05)], C.white],
  );
  // The pivot lies on the underside, half the cabinet's height of 1.15 below its middle, so the
  // base stays put while the body breathes.
  return joint(
    [0, -0.575, 0],
    breathe(0.025, 4),
    body,
    join(
      bar(
        [
          [-0.8, 0.5],
          [-0.8, 0.95],
          [0.8, 0.95],
          [0.8, 0.5],
        ],
        0.055,
      ),
      tube(
        [
          [0.95, 0.5, -0.18],
          [1.2, 1.25, -0.18],
        ],
        0.02,
      ),
      ball(0.045, 8).at(1.2, 1.25, -0.18),
    ).paint(C.silver, 'metal'),
    times(4, (i) =>
      box(0.17, 0.14, 0.18, 0.01)
        .at((i - 1.5) * 0.21, 0.6, 0.1)
        .paint(i ? C.white : C.yellow),
    ),
    [-0.66, 0.66].map((x) =>
      joint([x, -0.13, 0.3], pulse(0.06, 4), driver(C.yellow).scale(0.33).at(x, -0.13, 0.3)),
    ),
  );
}

function cassette() {
  const shell = box(2, 1.28, 0.2, 0.07).paint(C.teal);
  // The print is kept apart from the shell, so that it can go on both sides while the shell is
  // added once.
  const print = decals(
    shell,
    [rectangle(0, 0.15, 1.74, 0.8, 0.07), C.cream],
    [rectangle(0, -0.02, 1.74, 0.14, 0.001), C.orange],
    [rectangle(0, -0.15, 1.74, 0.12, 0.001), C.red],
    [rectangle(0, 0.03, 1.22, 0.38, 0.19), C.ink],
    [[...place(letters('MIX TAPE', 0.19), 0, 0.39)], C.navy],
    [rectangle(0, 0.03, 0.36, 0.2, 0.02), C.wood],
  );
  const foot = decorated(slab(path('M-.62 -.62 .62 -.62 .5 -.38 -.5 -.38'), 0.26, 0.02).paint('#0c7f80'), [
    [-0.38, -0.16, 0.16, 0.38].flatMap((x) => oval(x, -0.51, 0.045, 0.045, 8)),
    C.ink,
  ]);
  // The six teeth make the rotation visible, which a plain ring would not. At z = 0.14 the reel
  // lies outside the shell, whose half depth is 0.1.
  const reel = join(
    torus(0.125, 0.028, 14, 6).turnX(90),
    box(0.04, 0.07, 0.03, 0.001).at(0, 0.09).ring(6, 'Z'),
  )
    .paint(C.white)
    .at(0, 0, 0.14)
    .bothSides();
  // Each reel makes one whole turn in a loop, so the end meets the start without a jump. The pivot
  // needs the same x and y as the reel, or the reel would orbit instead of spinning.
  return [
    print.bothSides(),
    shell,
    foot,
    [-0.41, 0.41].map((x) => joint([x, 0.03, 0], (t) => ({ turn: [0, 0, -360 * t] }), reel.at(x, 0.03))),
  ];
}

/** A round speaker with a perforated front. */
function dotSpeaker() {
  // Ring n has the radius 0.17n and, past the single dot in the middle, 6n dots, which keeps the
  // spacing along every ring at about 0.18. For example, dot 3 of the 12 in ring 2 is at 90
  // degrees, so x = 0.34 and y = 0.
  const holes = [1, 6, 12, 18].flatMap((count, ring) =>
    times(count, (i) =>
      oval(ring * 0.17 * sin((360 * i) / count), ring * 0.17 * cos((360 * i) / count), 0.048, undefined, 8),
    ).flat(),
  );
  const front = decorated(egg(0.68, 0.68, 0.14, 22).paint(C.white), [holes, C.navy]);
  // The front is scaled along z alone, about a pivot in its own plane, so it bulges like a
  // loudspeaker cone while its outline keeps still.
  return [
    turned(
      [
        [0.5, -0.6],
        [0.8, -0.25],
        [0.8, 0.3],
      ],
      0.22,
      28,
    )
      .turnX(90)
      .paint(C.blue),
    torus(0.69, 0.04, 28, 6).turnX(90).at(0, 0, 0.31).paint(C.mint, 'glow'),
    [0.15, -0.3].map((z) =>
      tube(
        [
          [0.35, -0.55, z],
          [0.5, -0.92, z * 1.3],
        ],
        0.07,
      )
        .pair()
        .paint(C.tan, 'matt'),
    ),
    joint([0, 0, 0.3], (t) => ({ scale: [1, 1, 1 + 0.35 * wave(t, 4)] }), front.at(0, 0, 0.3)),
    note([0.92, 0.8, 0.1], 0.5, C.yellow),
  ];
}

/** A flared horn along +Y with a wall, painted inside and out. */
function horn(outside: Paint, inside: Paint, sides = 24) {
  // The radius grows slowly and then flares: 0.13 at the throat, about 0.26 halfway and 0.75 at
  // the mouth.
  const flare = along(8, (t): V2 => [0.13 + 0.2 * t + 0.42 * t ** 4, t]);
  // The inner wall follows the same curve back from mouth to throat, 0.025 further in, and its
  // last point on the axis closes the throat. Its paint starts dark there and reaches the inside
  // colour at two thirds of the length.
  return join(
    lathe(flare, sides).paint(outside),
    lathe([...flare.toReversed().map(([r, y]): V2 => [r - 0.025, y + 0.01]), [0, 0.02]], sides).paint(
      ({ y }) => blend(C.ink, inside, y * 1.5),
    ),
  );
}

function hornSpeaker() {
  // The horn is built upright along y. Turning it by 82 degrees lays it towards +z with its mouth
  // raised by 8 degrees.
  const speaker = join(
    horn(C.white, C.silver),
    torus(0.74, 0.05).at(0, 1).paint(C.red),
    drum(0.27, 0.45).at(0, -0.35).paint(C.red),
    turned(
      [
        [0.08, 0.2],
        [0.16, 0.85],
        [0.05, 0.95],
      ],
      0.05,
      14,
    ).paint(C.red),
  )
    .turnX(82)
    .at(0, 1.25, -0.3);
  // The arcs span 45 degrees below to 45 above the horizontal, centred close to the mouth of the
  // tilted horn.
  const waves = [0.3, 0.55].map((radius) =>
    tube(
      along(6, (t): V3 => [0, 1.42 + radius * 1.2 * sin(t * 90 - 45), 0.72 + radius * cos(t * 90 - 45)]),
      0.04,
    ).paint(C.yellow, 'glow'),
  );
  // The sound waves are nested in the turning joint, so they follow the horn and add a pulse of
  // their own. Its pivot shares z = -0.3 with the stand, which stays still.
  return [
    join(
      turned(
        [
          [0.45, 0],
          [0.42, 0.08],
          [0.07, 0.18],
          [0.06, 1.05],
        ],
        0.04,
      ),
      ball(0.12).at(0, 1.02),
    )
      .at(0, 0, -0.3)
      .paint(C.stone),
    joint(
      [0, 1.1, -0.3],
      (t) => ({ turn: [0, 14 * wave(t), 0] }),
      speaker,
      joint([0, 1.3, 0], pulse(0.05, 4), waves),
    ),
  ];
}

function phonograph() {
  // The absolute sine of five times the angle gives ten petals, so the 40 sides leave four for
  // each. The factor y * y spares the throat, and at the mouth a petal adds 6%. Math.sin is used
  // because atan2 returns radians, whereas the kit's sin takes degrees.
  const bell = horn(C.gold, C.gold, 40).warp(({ x, y, z }) => {
    const petal = 1 + 0.06 * y * y * Math.abs(Math.sin(Math.atan2(x, z) * 5));
    return [x * petal, y, z * petal];
  });
  // The white dot sits off the axis; without it the spin of a round record could not be seen.
  const record = join(
    drum(0.52, 0.03, 24).paint(C.ink),
    drum(0.19, 0.04).paint(C.red),
    drum(0.04, 0.045, 8).at(0.11, 0).paint(C.white),
  ).at(0, 0.52, 0.05);
  // The arm widens from 0.06 to 0.13 to meet the horn's throat, and its last point is the pivot of
  // the bell.
  return [
    join(
      box(1.2, 0.4, 1.2, 0.05).at(0, 0.28).paint(C.wood),
      [0.05, 0.48].map((y) => box(1.34, 0.09, 1.34, 0.03).at(0, y).paint(C.brown)),
    ),
    join(
      tube(
        [
          [0, 0.5, -0.58],
          [0, 0.85, -0.68],
          [0, 1.15, -0.62],
          [0, 1.32, -0.42],
        ],
        (t) => 0.06 + 0.07 * t,
        10,
      ),
      tube(
        [
          [0, 0.78, -0.64],
          [0.35, 0.74, -0.3],
          [0.34, 0.62, 0.2],
        ],
        0.03,
      ),
      tube(
        [
          [0.6, 0.28, 0],
          [0.76, 0.28, 0],
          [0.78, 0.14, 0.08],
          [0.95, 0.13, 0.08],
        ],
        0.03,
      ),
      box(0.4, 0.13, 0.04).at(0, 0.27, 0.6),
    ).paint(C.gold, 'metal'),
    joint([0, 1.32, -0.42], pulse(0.025, 4), bell.finish('metal').scale(1.05).turnX(58).at(0, 1.3, -0.45)),
    joint([0, 0, 0.05], spin(), record),
  ];
}

function radio() {
  const cabinet = box(1.9, 1.2, 0.7, 0.26).paint(C.mint);
  // The ticks run from -120 to 120 degrees in steps of 30, with 0 at the top because x takes the
  // sine. Their radius of 0.2 keeps them within the dial's 0.26.
  const ticks = times(9, (i) =>
    oval(0.42 + 0.2 * sin(i * 30 - 120), 0.13 + 0.2 * cos(i * 30 - 120), 0.018, undefined, 6),
  ).flat();
  const front = decorated(
    slab(rectangle(0, 0, 1.55, 0.88, 0.16), 0.08).paint(C.cream),
    [rectangle(-0.36, 0, 0.68, 0.72, 0.1), C.brown],
    [oval(0.42, 0.13, 0.26, 0.26, 20), C.white],
    [ticks, C.ink],
  );
  // The pivot at y = -0.7 is the underside of the feet, not of the cabinet. The needle is nested,
  // so it breathes with the radio while it swings about the centre of the dial.
  return joint(
    [0, -0.7, 0],
    breathe(0.02, 4),
    cabinet,
    front.at(0, 0, 0.34),
    join(
      times(5, (i) =>
        tube(
          [
            [-0.67, (i - 2) * 0.135, 0.4],
            [-0.05, (i - 2) * 0.135, 0.4],
          ],
          0.028,
        ),
      ),
      torus(0.27, 0.028, 20, 6).turnX(90).at(0.42, 0.13, 0.39),
      tube(
        [
          [0.6, 0.55, -0.15],
          [1, 1.3, -0.15],
        ],
        0.022,
      ),
      ball(0.055, 8).at(1, 1.3, -0.15),
    ).paint(C.gold, 'metal'),
    [0.24, 0.6].map((x) => knob(0.095, 0.1, 12).at(x, -0.29, 0.37).paint(C.coral)),
    join(
      bar(
        [
          [-0.5, 0.55],
          [-0.45, 0.85],
          [0.35, 0.85],
          [0.4, 0.55],
        ],
        0.055,
      ),
      box(0.2, 0.16, 0.45).at(0.55, -0.62).pair(),
    ).paint(C.brown),
    joint(
      [0.42, 0.13, 0],
      (t) => ({ turn: [0, 0, -35 + 50 * wave(t)] }),
      tube(
        [
          [0.42, 0.13, 0.41],
          [0.42, 0.32, 0.41],
        ],
        0.02,
      ).paint(C.red),
    ),
  );
}

/**
 * The keys have to equal the titles of the pack's entries, by which the specs are looked up.
 */
export const audio: ModelSpecs = {
  Boombox: { size: 0.7, seconds: 2, build: boombox, view: { azimuth: 16 } },
  Cassette: { size: 0.45, build: cassette, view: { azimuth: 16 } },
  'Dot Speaker': { size: 0.45, seconds: 2, build: dotSpeaker },
  'Horn Speaker': { size: 0.65, build: hornSpeaker, view: { azimuth: 58, elevation: 8 } },
  Phonograph: { size: 0.7, seconds: 2, build: phonograph, view: { azimuth: 40, elevation: 16 } },
  Radio: { size: 0.55, build: radio, view: { azimuth: 18 } },
};
