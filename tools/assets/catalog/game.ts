/*
 * Builds the props of a game, from a treasure chest to a burning torch, out of simple solids, flat
 * outlines and decals. A builder shapes and paints its pieces, then returns a shape, a joint that
 * moves shapes, or a nested array of both. Work starts only when an entry of the table at the end
 * has its build function called. Pieces are often used again after being moved, as with the stick
 * of the dynamite, so the builders rely on moves and turns leaving the original shape unchanged.
 * Positions and joint pivots share one set of coordinates, so a part that moves has its place
 * given twice.
 */
import { smoothstep } from '../../places/build/noise';
import { blob, cushion, limb, lump } from '../kit/blob';
import { along, cos, cycle, sin, times, type V2, type V3 } from '../kit/math';
import { breathe, bump, hop, hover, joint, ORIGIN, pulse, spin, wave } from '../kit/motion';
import {
  HEART,
  letters,
  mirrored,
  oval,
  path,
  place,
  rectangle,
  rounded,
  star,
  stroke,
} from '../kit/outlines';
import { blend, C } from '../kit/palette';
import { decals, decorated, slab } from '../kit/relief';
import { join, type Shape } from '../kit/Shape';
import { ball, box, curve, drum, egg, fillet, lathe, torus, tube, turned } from '../kit/solids';
import type { ModelSpecs } from './ModelSpec';

/** A four-pointed glint. */
const sparkle = (size: number, paint: string = '#fff3b0') =>
  slab(star(4, size, size * 0.28), size * 0.16, size * 0.05, 0, 1).paint(paint, 'glow');

/**
 * The same point serves as pivot and as position, so the glint pulses about its own centre. With
 * the pivot left at the origin it would also drift. Give neighbouring glints different phases to
 * keep them out of step.
 */
export const twinkle = (at: V3, size: number, phase = 0) =>
  joint(at, pulse(0.35, 2, phase), sparkle(size).at(...at));

function chest() {
  // Centres lie at heights 0.13, 0.37 and 0.61. The step of 0.24 is slightly less than the plank
  // height of 0.25, so the planks overlap by 0.01 and leave no gap. Only the middle one is tinted.
  const planks = times(3, (i) =>
    box(1.5, 0.25, 1, 0.04)
      .at(0, 0.13 + i * 0.24)
      .paint(blend('#8f4a22', C.brown, (i % 2) * 0.7), 'matt'),
  );
  // Draws a half ellipse from one side over the top to the other and gives it a thickness, which
  // the quarter turn lays along the chest's length. The lid uses radius 0.48 and its straps 0.515,
  // so the straps stand 0.035 proud of the wood.
  const arch = (radius: number, width: number) =>
    slab([along(10, (t): V2 => [radius * cos(t * 180), radius * 0.85 * sin(t * 180)])], width, 0.025)
      .turnY(90)
      .at(0, 0.78);
  const lock = decorated(
    box(0.3, 0.34, 0.08).paint(C.gold, 'metal'),
    [oval(0, 0.03, 0.05), C.ink, 'matt'],
    [path('M0 .03 -.045 -.1 .045 -.1'), C.ink, 'matt'],
  );
  // Each piece is a little deeper than the planks, 1.07 or 1.08 against 1, so that the metal
  // sticks out at front and back instead of sharing a surface with the wood.
  const fittings = join(
    box(0.17, 0.76, 1.07, 0.03).at(0.56, 0.37).pair(),
    box(1.57, 0.1, 1.08, 0.03).at(0, 0.7),
    torus(0.13, 0.03, 12, 6).turnZ(90).at(0.78, 0.4).pair(),
  );
  // Fills rows of five, so 14 coins give rows of 5, 5 and 4. Coin 7 is in the middle column of the
  // second row: x 0.04, height 0.86 + 0.05 - 0.025 = 0.885, z 0.12. The tilts come from the index,
  // not from chance, so each build gives the same heap.
  const coins = times(14, (i) =>
    lathe(
      [
        [0.12, 0],
        [0.12, 0.035],
        [0, 0.04],
      ],
      10,
    )
      .turnX(12 + ((i * 37) % 30))
      .turnY(i * 23 - 120)
      .at(
        ((i % 5) - 2) * 0.26 + (i % 2) * 0.04,
        0.86 + 0.05 * cos(((i % 5) - 2) * 60) - Math.floor(i / 5) * 0.025,
        Math.floor(i / 5) * 0.2 - 0.08,
      ),
  );
  const lid = join(
    arch(0.48, 1.46).paint('#8f4a22', 'matt'),
    join(
      arch(0.515, 0.17).at(0.56, 0).pair(),
      box(1.57, 0.09, 0.08, 0.03).at(0, 0.8, 0.5),
      box(0.18, 0.22, 0.07).at(0, 0.8, 0.55),
    ).paint(C.gold, 'metal'),
  );
  // The golden egg fills the chest beneath the coins. The lid is built closed and its pivot lies
  // on the back upper edge, at height 0.76 and z -0.5, so it swings like a hinged lid around a
  // resting angle of -26 degrees.
  return [
    planks,
    lock.at(0, 0.54, 0.55),
    join(fittings, coins, egg(0.68, 0.18, 0.44).at(0, 0.72)).paint(C.gold, 'metal'),
    (
      [
        [-0.32, C.red],
        [0.38, C.mint],
      ] as const
    ).map(([x, paint]) => ball(0.11, 5).faceted().at(x, 0.92, 0.3).paint(paint)),
    joint([0, 0.76, -0.5], (t) => ({ turn: [-26 - 14 * wave(t, 1, 0.25), 0, 0] }), lid),
  ];
}

function coin() {
  // Profile of the front half only: a rim 0.15 thick and a field sunk to 0.07. The back comes from
  // bothSides at the end.
  const half = fillet(
    [
      [1, 0],
      [1, 0.15],
      [0.8, 0.15],
      [0.77, 0.07],
      [0, 0.07],
    ],
    0.05,
  );
  // The colour changes at radius 0.785, on the slope between the field, which ends at 0.77, and
  // the rim, which starts at 0.8. Painting follows the turn, so x and y already lie in the coin's
  // face.
  const face = join(
    lathe(half, 32)
      .turnX(90)
      .paint(({ x, y }) => (Math.hypot(x, y) < 0.785 ? '#f5a21b' : C.gold)),
    slab(rounded(star(5, 0.58, 0.27), 0.07, 2), 0.14, 0.05)
      .at(0, 0, 0.1)
      .paint('#ffe27a'),
  );
  return joint(ORIGIN, spin(), face.bothSides().finish('metal'));
}

function crate() {
  // One side with a single corner post. The ring of four then supplies one post per corner, where
  // a post at both ends would double them.
  const side = join(
    times(4, (i) =>
      box(0.9, 0.21, 0.05, 0.015)
        .at(0, (i - 1.5) * 0.21, 0.43)
        .paint(blend(C.wood, C.brown, 0.15 + (i % 2) * 0.25)),
    ),
    box(1.1, 0.15, 0.07, 0.02).turnZ(45).at(0, 0, 0.46).paint(C.tan),
    box(0.16, 1, 0.16, 0.03).at(0.43, 0, 0.43).paint(C.tan),
    [-1, 1].map((y) =>
      box(0.72, 0.15, 0.14, 0.025)
        .at(0, y * 0.42, 0.43)
        .paint(blend(C.tan, C.wood, 0.2)),
    ),
    [-1, 1].map((y) =>
      ball(0.03, 6)
        .at(0.43, y * 0.42, 0.505)
        .pair()
        .paint(C.slate),
    ),
  );
  // The boards are 0.94 tall, nearly the full height, so the same four show at the top and at the
  // bottom.
  const top = times(4, (i) =>
    box(0.19, 0.94, 0.8, 0.02)
      .at((i - 1.5) * 0.19, 0)
      .paint(blend(C.wood, C.tan, 0.2 + (i % 2) * 0.25)),
  );
  // The crate is centred on the origin, so the pivot is lowered to its underside for the hop to
  // start from the ground.
  return joint([0, -0.5, 0], hop(0.12), join(side.ring(4), top).finish('matt'));
}

function mushroom() {
  // The underside is picked by its normal, not by height, because the rim hangs lower than the
  // inner edge, 0.68 against 0.74.
  const cap = lathe(
    curve(
      [
        [0.3, 0.74],
        [0.72, 0.68],
        [0.84, 0.82],
        [0.66, 1.16],
        [0.34, 1.38],
        [0, 1.44],
      ],
      15,
    ),
    28,
  ).paint((_, normal) => (normal.y < -0.8 ? C.cream : C.red));
  // A decal lands on the side that faces front. The cap is therefore tilted until the wanted spot
  // faces front, marked, and the spot is moved back by the same steps in reverse. A tilt of 90
  // gives the single spot on top. The turn by twice the tilt staggers the rows.
  const spots = (tilt: number, count: number, radius: number) =>
    decals(cap.at(0, -0.6).turnX(tilt), [oval(0, 0, radius), C.white])
      .turnX(-tilt)
      .at(0, 0.6)
      .turnY(tilt * 2)
      .ring(count);
  const stem = lathe(
    curve(
      [
        [0, 0],
        [0.3, 0.02],
        [0.4, 0.18],
        [0.34, 0.52],
        [0.27, 0.8],
      ],
      12,
    ),
    20,
  ).paint(C.cream, 'matt');
  // A smaller copy that stays outside the joint, so it keeps still while the big mushroom moves.
  const sprout = join(cap, spots(45, 4, 0.18), stem)
    .scale(0.36)
    .turnZ(-14)
    .at(0.56, 0.02, 0.3);
  return [
    joint(
      ORIGIN,
      { idle: breathe(0.05), init: hop(0.6) },
      cap,
      stem,
      spots(30, 6, 0.13).turnY(-40),
      spots(58, 3, 0.15),
      spots(90, 1, 0.12),
    ),
    sprout,
  ];
}

function potion() {
  // Arc of a circle centred at height 0.55, with angles counted from the bottom. For the liquid,
  // radius 0.55 up to 112 degrees ends near height 0.756, which meets the flat surface at 0.76.
  // The glass uses radius 0.61 to enclose it.
  const bulb = (radius: number, to: number) =>
    along(10, (t): V2 => [radius * sin(25 + t * (to - 25)), 0.55 - radius * cos(25 + t * (to - 25))]);
  const liquid = lathe([[0, 0.06], ...bulb(0.55, 112), [0.48, 0.76], [0, 0.76]], 24).paint(({ y }) =>
    blend('#8b2ee6', '#ff4fa8', y * 1.3),
  );
  const glass = lathe([[0, 0], ...bulb(0.61, 155), [0.2, 1.18], [0.2, 1.42]], 24).paint(
    '#cfeeff',
    'glass',
    0.3,
  );
  const bubbles = (
    [
      [-0.2, 0.85, 0.08],
      [0.14, 0.93, 0.06],
      [0, 1.1, 0.05],
    ] as const
  ).map(([x, y, r]) => ball(r, 10).at(x, y, 0.1).paint(C.pink));
  const shake = (t: number) => ({ turn: [0, 0, 16 * wave(t, 4) * bump(t, 0, 1)] as V3 });
  // The heart is projected on a liquid enlarged about the bulb's centre: 0.55 * 1.12 = 0.616, just
  // beyond the glass at 0.61. Without this it would lie inside the bottle.
  return joint(
    ORIGIN,
    { idle: (t) => ({ turn: [0, 0, 4 * wave(t)] }), init: shake },
    liquid,
    glass,
    decals(liquid.at(0, -0.55).scale(1.12).at(0, 0.55), [place(HEART, 0, 0.48, 0.2), C.white]),
    torus(0.22, 0.055, 18).at(0, 1.42).paint('#cfeeff'),
    torus(0.22, 0.04, 18).at(0, 1.2).paint(C.gold, 'metal'),
    drum(0.16, 0.38, 14, 0.21).at(0, 1.3).paint(C.tan, 'matt'),
    joint([0, 0.9, 0], (t) => ({ turn: [0, 360 * t, 0], move: [0, 0.05 * wave(t, 2), 0] }), bubbles),
  );
}

function smilingStar() {
  const body = cushion(rounded(star(5, 1.12, 0.56), 0.24), 0.62, 32).paint(({ y }) =>
    blend(C.orange, C.yellow, 0.9 + y * 0.6),
  );
  // Cheek and eye are drawn on one side and mirrored, while the mouth crosses the middle and is
  // drawn whole.
  const face = decals(
    body,
    [mirrored(oval(0.36, -0.12, 0.085, 0.055)), C.coral],
    [stroke('M-.15 -.13Q0 -.3 .15 -.13', 0.055), C.ink],
    [mirrored(stroke('M.12 .06Q.22 .24 .32 .06', 0.06)), C.ink],
  );
  return joint(
    ORIGIN,
    hover(0.1, 22),
    body,
    face,
    twinkle([0.8, 0.85, 0], 0.2),
    twinkle([-0.92, -0.3, 0.1], 0.15, 0.5),
  );
}

function dynamite() {
  const stick = drum(0.19, 1.2, 12).paint(C.red);
  // The outer sticks stand 0.38 from the centre, twice their radius, so all seven touch. They
  // reach out to 0.57, and the band's outer radius of 0.585 just covers them.
  const band = lathe(
    fillet(
      [
        [0.5, 0.36],
        [0.585, 0.36],
        [0.585, 0.84],
        [0.5, 0.84],
      ],
      0.02,
    ),
    28,
  ).paint(C.cream, 'matt');
  // End of the fuse, pivot of the spark and place of its parts, so one change moves them together.
  const tip: V3 = [0.38, 1.6, 0];
  // Swells to about 1.7 times the size by 0.7 with a slight tremble. The last factor has its edges
  // in falling order: by the usual formula it is 1 up to 0.75 and 0 at the end, so the model
  // vanishes.
  const explode = (t: number) => ({
    scale: (1 + 0.7 * smoothstep(0, 0.7, t) + 0.06 * wave(t, 6)) * smoothstep(1, 0.75, t),
  });
  return joint(
    ORIGIN,
    { idle: spin(), end: explode },
    stick.scale(1, 1.06, 1),
    stick.at(0.38, 0).ring(6),
    band,
    decals(band, [place(letters('TNT', 0.3, 'bold'), 0, 0.6), C.ink]).bothSides(),
    tube([[0, 1.2, 0], [0.02, 1.45, 0], [0.18, 1.6, 0], tip], 0.035).paint(C.tan, 'matt'),
    joint(
      tip,
      pulse(0.25, 8),
      slab(star(8, 0.24, 0.11), 0.03)
        .paint(C.orange, 'glow')
        .ring(2)
        .at(...tip),
      ball(0.09, 8)
        .at(...tip)
        .paint('#fff3b0', 'glow'),
    ),
  );
}

/** A toy block with a raised sign on each side. */
function block() {
  const signs = [
    letters('A', 0.5, 'bold'),
    letters('B', 0.5, 'bold'),
    letters('C', 0.5, 'bold'),
    place(HEART, 0, 0, 0.25),
    star(5, 0.28, 0.13),
  ];
  const paints = [C.red, C.blue, C.green, C.pink, C.orange];
  const faces = signs.map((sign, i) => {
    // Two rectangles in one outline list bound a border 0.05 wide.
    const frame = [...rectangle(0, 0, 0.84, 0.84, 0.12), ...rectangle(0, 0, 0.74, 0.74, 0.08)];
    const face = join(slab(frame, 0.06, 0.015, 0, 1), slab(sign, 0.08, 0.015, 0, 1))
      .at(0, 0, 0.5)
      .paint(cycle(paints, i));
    // Signs 0 to 3 go round at steps of 90 degrees and sign 4 is tipped onto the top. The
    // underside stays plain.
    return i < 4 ? face.turnY(i * 90) : face.turnX(-90);
  });
  return [box(1, 1, 1, 0.07).paint(C.cream, 'matt'), faces];
}

function flame(): Shape {
  const outer = blob(
    0.12,
    22,
    lump([0, 0.27, 0], 0.3),
    limb([0, 0.35, 0], [0.05, 0.85, 0], 0.2, 0.04),
    limb([-0.15, 0.3, 0], [-0.27, 0.62, 0], 0.12, 0.03),
    limb([0.17, 0.25, 0], [0.3, 0.52, 0], 0.11, 0.03),
  );
  const core = path('M0 .06C.22 .06 .2 .32 .02 .58C-.04 .4 -.2 .36 -.17 .2Q-.14 .06 0 .06');
  // Decals reach only the front, so for the back the flame is turned round, marked, and the mark
  // is turned back.
  return join(
    outer.paint(({ y }) => blend('#ffa21f', '#f53d1b', y * 1.3), 'glow'),
    decals(outer, [core, '#ffec80', 'glow']),
    decals(outer.turnY(180), [core, '#ffec80', 'glow']).turnY(180),
  );
}

/**
 * The wraps widen by 0.006 each because the handle thickens upwards. The flame's base sinks below
 * the bowl's rim at 1.2, so no gap shows.
 */
const torch = () => [
  turned(
    [
      [0.07, 0],
      [0.14, 1.05],
    ],
    0.04,
    12,
  ).paint(C.wood, 'matt'),
  times(4, (i) =>
    torus(0.105 + i * 0.006, 0.03, 12, 6)
      .turnZ(8)
      .at(0, 0.42 + i * 0.065)
      .paint(C.cream, 'matt'),
  ),
  join(
    turned(
      [
        [0.14, 0.88],
        [0.27, 1.1],
        [0.3, 1.2],
      ],
      0.03,
      16,
    ),
    torus(0.3, 0.04, 16, 6).at(0, 1.2),
    drum(0.1, 0.08, 12),
  ).paint(C.stone, 'metal'),
  flame().at(0, 1.12),
];

/**
 * The coin has radius 1 and so is 2 high, and 2 * 0.275 gives the 0.55 that its note asks for.
 */
export const game: ModelSpecs = {
  Chest: { size: 0.7, build: chest, view: { elevation: 18 } },
  // The ball game uses this model too, and relies on its height of 0.55 in the file.
  Coin: { size: 0.275, build: coin },
  Crate: { size: 0.55, build: crate, view: { azimuth: 30, elevation: 22 } },
  Mushroom: { size: 0.45, build: mushroom, view: { elevation: 8 } },
  Potion: { size: 0.42, build: potion },
  Star: { size: 0.5, build: smilingStar, view: { azimuth: 15, elevation: 5 } },
  TNT: { size: 0.5, seconds: 5, build: dynamite, view: { azimuth: 8 } },
  Cube: { size: 0.35, build: block, view: { azimuth: 35, elevation: 24 } },
  Torch: { size: 0.7, build: torch },
};
