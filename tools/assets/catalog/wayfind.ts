/*
 * Builds animated wayfinding markers: signs, rings, pins and stars made from extruded outlines and
 * turned solids. Each builder returns an item or a list of items, and a joint ties the parts it
 * holds to a motion that depends only on the time t, so no state passes between builders. The
 * table at the end gives each marker its name, loop length, camera elevation and size, and hands
 * over the builder uncalled as `build`. Outline coordinates have y upwards, so a floor spot has a
 * negative height.
 */
import { times } from '../kit/math';
import { bump, hover, type Item, joint, ORIGIN, pulse, spin, wave } from '../kit/motion';
import { type Outline, oval, path, rectangle, rounded, star } from '../kit/outlines';
import { blend, C, type Paint } from '../kit/palette';
import { flat, slab } from '../kit/relief';
import { join } from '../kit/Shape';
import { ball, box, drum, lathe, torus, tube } from '../kit/solids';
import type { ModelSpec, ModelSpecs } from './ModelSpec';

/** A bevelled sign with a white border. */
const bordered = (outline: Outline, paint: Paint) =>
  join(slab(outline, 0.32, 0.06, 0, 3).paint(paint), slab(outline, 0.16, 0.05, 0.08).paint(C.white));

/** A glowing ring on the floor. */
const spot = (y: number, paint: Paint, radius = 0.5) =>
  joint([0, y, 0], pulse(0.12, 1, 0.5), torus(radius, 0.045, 28, 6).at(0, y).paint(paint, 'glow'));

/**
 * The pivot repeats the slab's own offset (-0.68, 0 or 0.68), so a chevron swells in place instead
 * of sliding along the row. The bumps start 0.18 apart and overlap: 0 to 0.5, 0.18 to 0.68, 0.36
 * to 0.86.
 */
const chevrons = () =>
  times(3, (i) =>
    joint(
      [(i - 1) * 0.68, 0, 0],
      (t) => ({ scale: 1 + 0.18 * bump(t, i * 0.18, i * 0.18 + 0.5) }),
      slab(rounded(path('M-.45 .7 -.1 .7 .45 0 -.1 -.7 -.45 -.7 .1 0'), 0.06, 2), 0.26, 0.06, 0, 3)
        .at((i - 1) * 0.68, 0)
        .paint(blend(C.teal, C.lime, i / 2)),
    ),
  );

function circle() {
  // The three points share one radius, so the beam is a straight cylinder. Its opacity falls with
  // the square of the height: 0.45 at the floor, about 0.18 at 0.3 and 0 at the rim, which hides
  // the open top.
  const beam = lathe(
    [
      [0.86, 0],
      [0.86, 0.3],
      [0.86, 0.8],
    ],
    32,
  )
    .paint(C.sky, 'haze')
    .fade(({ y }) => 0.45 * (1 - y / 0.8) ** 2);
  return [
    torus(0.95, 0.1, 36, 10).paint(C.blue),
    beam,
    joint(
      ORIGIN,
      pulse(0.15),
      torus(0.55, 0.07, 28).paint(C.sky),
      drum(0.22, 0.1).at(0, -0.05).paint(C.white),
    ),
    joint(
      ORIGIN,
      (t) => ({ move: [0, 0.3 + 0.15 * wave(t), 0] }),
      torus(0.9, 0.025, 36, 6).paint('#c9efff', 'glow'),
    ),
  ];
}

function cube() {
  // Four upright bars, then the same four turned about X and about Z, give the twelve edges. A bar
  // reaches 0.5 + 0.08 = 0.58 outwards, which is half its length of 1.16, so the ends meet flush
  // at the corners.
  const edges = box(0.16, 1.16, 0.16, 0.05).at(0.5, 0, 0.5).ring(4);
  const frame = join(edges, edges.turnX(90), edges.turnZ(90)).paint(C.purple);
  // The inner cube's half diagonal is about 0.4 and the bars begin at 0.42, so it can tumble
  // without touching them. 720 degrees are two whole turns, so t = 1 matches t = 0.
  return joint(
    ORIGIN,
    spin(0.06),
    frame,
    joint(ORIGIN, (t) => ({ turn: [35, -720 * t, 45] }), box(0.46, 0.46, 0.46, 0.07).paint(C.mint)),
  );
}

function locator() {
  // The oval is a second contour in the same outline and forms the hole, and the ball shares its
  // centre at 0.36. The tip at -1 stays 0.15 above the spot.
  const pin = [
    ...path('M0 -1C.25 -.55 .68 -.15 .68 .35C.68 1.25 -.68 1.25 -.68 .35C-.68 -.15 -.25 -.55 0 -1', 9),
    ...oval(0, 0.36, 0.36, 0.36, 24),
  ];
  return [
    joint(
      ORIGIN,
      spin(0.08),
      slab(pin, 0.36, 0.12, 0, 3).paint(C.red),
      ball(0.17).at(0, 0.36).paint(C.white),
    ),
    spot(-1.15, C.white),
  ];
}

function frame() {
  // Only the top right bracket is drawn; `pair` and the half turn of `ring(2, 'Z')` supply the
  // other three. Its inner edges at 0.98 and 0.68 leave a gap around the panel, whose half size is
  // 0.87 by 0.58.
  const corner = slab(
    rounded(path('M.55 .82 1.12 .82 1.12 .28 .98 .28 .98 .68 .55 .68'), 0.06, 2),
    0.26,
    0.05,
  ).pair();
  return [
    slab([...rectangle(0, 0, 1.74, 1.16, 0.1), ...rectangle(0, 0, 1.62, 1.04, 0.06)], 0.12, 0.03).paint(
      C.white,
    ),
    flat(rectangle(0, 0, 1.66, 1.08, 0.06)).paint(C.sky, 'haze', 0.22),
    joint(ORIGIN, pulse(0.04), corner.ring(2, 'Z').paint(C.orange)),
  ];
}

const reticle = () => [
  joint(
    ORIGIN,
    (t) => ({ turn: [0, 0, -20 * wave(t)] }),
    torus(0.78, 0.085, 36, 10).turnX(90).paint(C.pink),
    tube(
      [
        [0, 0.5, 0],
        [0, 1.05, 0],
      ],
      0.085,
      10,
    )
      .scale(1, 1, 1.4)
      .ring(4, 'Z')
      .paint(C.white),
  ),
  joint(ORIGIN, pulse(0.2, 2), ball(0.17).paint(C.red)),
];

/** A faceted star above its spot. */
function guidingStar() {
  const points = lathe(
    [
      [0, -0.3],
      [1, 0],
      [0, 0.3],
    ],
    10,
  ).warp(({ x, y, z }) => {
    // Ten segments lie 36 degrees apart, and every odd one is pulled in to 0.46 to form the
    // notches. Rounding absorbs float error in the angle. A negative odd index gives -1, which
    // still counts as true.
    const radialScale = Math.round(Math.atan2(x, z) / (Math.PI / 5)) % 2 ? 0.46 : 1;
    return [x * radialScale, y, z * radialScale];
  });
  const body = join(
    points.turnX(-90).faceted().paint(C.yellow),
    slab(star(5, 1, 0.46), 0.1, 0.045).paint(C.white),
  );
  return [joint(ORIGIN, spin(0.08), body), spot(-1.1, C.yellow)];
}

function warning() {
  const triangle = rounded(path('M-1.05 -.75 1.05 -.75 0 1.1'), 0.22, 4);
  // At 0.34 the mark is deeper than the yellow plate's 0.24, otherwise it would be buried inside
  // it.
  const mark = join(
    slab(rounded(path('M-.11 .48 .11 .48 .06 -.18 -.06 -.18'), 0.06), 0.34, 0.03),
    slab(oval(0, -0.44, 0.085), 0.34, 0.03),
  );
  return joint(
    ORIGIN,
    hover(0.05),
    slab(triangle, 0.24, 0.03).paint(C.yellow),
    slab(triangle, 0.2, 0.06, 0.09).paint(C.red),
    mark.paint(C.ink),
  );
}

/**
 * Entries that need another size spread this result first and set `size` after it; in the reverse
 * order 0.65 would win.
 */
const marker = (build: () => Item, seconds = 2, elevation = 10): ModelSpec => ({
  size: 0.65,
  seconds,
  build,
  view: { elevation },
});

export const wayfind: ModelSpecs = {
  'Arrow Wayfind': marker(() => [
    joint(
      ORIGIN,
      hover(0.12),
      bordered(rounded(path('M-.26 .9 .26 .9 .26 .05 .72 .05 0 -.85 -.72 .05 -.26 .05'), 0.08, 2), C.green),
    ),
    spot(-1.05, C.lime),
  ]),
  'Chevron Wayfind': marker(chevrons, 1.5),
  'Circle Wayfind': { ...marker(circle, 2, 32), size: 0.9 },
  'Cube Wayfind': { ...marker(cube, 6, 22), size: 0.45 },
  'Locator Wayfind': marker(locator, 4),
  'Rectangle Wayfind': { ...marker(frame), size: 0.9 },
  'Reticle Wayfind': marker(reticle, 3),
  'Star Wayfind': marker(guidingStar, 4),
  'Warning Wayfind': marker(warning, 3),
};
