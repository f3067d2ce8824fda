/*
 * Builds two connected exhibition rooms and describes their light and camera movement. `build`
 * raises a tall room and a lower one behind a doorway in its far wall, opens a skylight in each
 * ceiling, and then adds trim, paintings, sculptures, plants and track lights. The second room is
 * laid out from `back`, `thickness` and `end`, whereas the exhibits and cameras mostly use literal
 * coordinates. The lamps are listed separately in the scene object, so they have to be kept in
 * step with the fixtures and paintings by hand.
 */
import type { Model, Point, Point2 } from '../build/Model';
import { brick, metal, plaster, tiles, wood } from '../build/materials';
import { hash, mix, noise, smoothstep } from '../build/noise';
import type { Scene } from '../build/Scene';
import { type Colour, colour, type Surface, scale } from '../build/Surface';
import { cushion } from './furniture';
import { painting } from './paintings';
import { blades, pot } from './plants';

function build(model: Model): void {
  const white = plaster('#ece6dc', 0.5);
  const blush = plaster('#c98f7c', 0.6);
  const deep = plaster('#5f8384', 0.7);
  const old = brick(['#c9b7a4', '#d6c6b4', '#bda893', '#cdb9a6'], '#d9cdbd');
  const parquet = tiles(
    'gallery parquet',
    0.5,
    '#4a3220',
    (x, y, column, row) => {
      // Swapping the axes on alternate tiles turns their strips by a quarter, which makes the
      // basket pattern. The rest of the function can then treat a as running across the strips and
      // b along them.
      const turned = (column + row) % 2 === 0;
      const [a, b] = turned ? [x, y] : [y, x];
      const strip = Math.floor(a * 5);
      const tone = 0.8 + 0.35 * hash(strip, column, row);
      // The noise changes twelve times faster across a strip than along it, which stretches it
      // into grain. Adding the strip number varies it between neighbours.
      const grain = noise(a * 60, b * 5, 7 + strip) - 0.5;
      // Measures the distance to the nearer edge of the strip, in strip widths. At a = 0.5 that is
      // 0.5, so the wood keeps its full tone; at a = 0.4 it is 0 and the joint darkens to 0.45.
      const gap = smoothstep(0, 0.02, Math.min(a * 5 - strip, strip + 1 - a * 5));
      return scale(colour('#b07c4b'), tone * (1 + 0.35 * grain) * mix(0.45, 1, gap));
    },
    0.002,
  );
  const black = metal('#26262a', 0.05);
  const oak = wood('#b98a5a', 0.8);
  const [half, back, front, height] = [3.4, -6, 4.5, 4.1];

  model.quad(parquet, [-half, 0, front], [half * 2, 0, 0], [0, 0, back - front], {
    density: 1.25,
    offset: [0, 0],
  });
  // The long walls; the far one is open to a second room.
  model.quad(white, [-half, 0, front], [0, 0, back - front], [0, height, 0]);
  model.quad(old, [half, 0, back], [0, 0, front - back], [0, height, 0]);
  model.quad(white, [half, 0, front], [-half * 2, 0, 0], [0, height, 0], { density: 0.8 });
  // The foot is at 0.001 instead of 0 so that the hole stays strictly inside the wall's outline.
  const doorway: Point2[] = [
    [-1.1, 0.001],
    [1.1, 0.001],
    [1.1, 2.9],
    [-1.1, 2.9],
  ];
  model.polygon(
    blush,
    [0, 0, back],
    [1, 0, 0],
    [0, 1, 0],
    [
      [-half, 0],
      [half, 0],
      [half, height],
      [-half, height],
    ],
    [doorway],
  );
  const thickness = 0.35;
  // These three quads line the opening through the thickness of the wall: two jambs and the
  // underside of the lintel. They repeat the doorway's 1.1 and 2.9, so resize them with it.
  model.quad(white, [-1.1, 0, back], [0, 0, -thickness], [0, 2.9, 0]);
  model.quad(white, [1.1, 0, back - thickness], [0, 0, thickness], [0, 2.9, 0]);
  model.quad(white, [-1.1, 2.9, back], [0, 0, -thickness], [2.2, 0, 0]);
  const end = back - 4.2;
  model.quad(parquet, [-2.6, 0, back], [5.2, 0, 0], [0, 0, end - back], { offset: [0, 0] });
  model.quad(deep, [-2.6, 0, end], [5.2, 0, 0], [0, 3.6, 0]);
  // The side walls start behind the thickness of the dividing wall, not at `back`, and are
  // therefore 3.85 long instead of 4.2.
  model.quad(deep, [-2.6, 0, back - thickness], [0, 0, end - back + thickness], [0, 3.6, 0]);
  model.quad(deep, [2.6, 0, end], [0, 0, back - end - thickness], [0, 3.6, 0]);
  // The back of the dividing wall is pieced together around the doorway: 1.5 on either side of the
  // 2.2 opening adds up to the room's 5.2, and a strip of 0.7 fills the height from 2.9 to 3.6.
  model.quad(deep, [2.6, 0, back - thickness], [-1.5, 0, 0], [0, 3.6, 0]);
  model.quad(deep, [-1.1, 0, back - thickness], [-1.5, 0, 0], [0, 3.6, 0]);
  model.quad(deep, [1.1, 2.9, back - thickness], [-2.2, 0, 0], [0, 0.7, 0]);
  // Skylights: a round one in the second room, a long one in the first.
  const middle = (back + end) / 2;
  // Points are given as x and z, since the ceiling polygon below uses those as its axes.
  const oculus: Point2[] = Array.from({ length: 48 }, (_, i) => [
    1.1 * Math.cos((i / 48) * Math.PI * 2),
    middle + 1.1 * Math.sin((i / 48) * Math.PI * 2),
  ]);
  const low = back - thickness;
  model.polygon(
    white,
    [0, 3.6, 0],
    [1, 0, 0],
    [0, 0, 1],
    [
      [-2.6, end],
      [2.6, end],
      [2.6, low],
      [-2.6, low],
    ],
    [oculus],
  );
  // The shaft rises from the round hole. Its 48 steps match the 48 points of `oculus`, so the
  // lower edge meets the ceiling corner for corner; change both counts together or slits appear.
  model.sheet(white, [6.9, 0.5], [48, 1], (u, v) => [
    1.1 * Math.cos(u * Math.PI * 2),
    3.6 + 0.5 * v,
    middle + 1.1 * Math.sin(u * Math.PI * 2),
  ]);
  const [gap, from, to] = [0.85, -5.2, 3.6];
  model.polygon(
    white,
    [0, height, 0],
    [1, 0, 0],
    [0, 0, 1],
    [
      [-half, back],
      [half, back],
      [half, front],
      [-half, front],
    ],
    [
      [
        [-gap, from],
        [gap, from],
        [gap, to],
        [-gap, to],
      ],
    ],
  );
  const well = 0.55;
  // Four sides of the long skylight's shaft, with their edges ordered so that they face inwards.
  // They share `gap`, `from` and `to` with the hole in the ceiling.
  model.quad(white, [-gap, height, to], [0, 0, from - to], [0, well, 0]);
  model.quad(white, [gap, height, from], [0, 0, to - from], [0, well, 0]);
  model.quad(white, [-gap, height, from], [gap * 2, 0, 0], [0, well, 0]);
  model.quad(white, [gap, height, to], [-gap * 2, 0, 0], [0, well, 0]);
  // The bars hang from the top of the shaft, so their upper side is level with its rim at `height
  // + well`.
  for (let z = from + 1.1; z < to; z += 1.1)
    model.box(black, [0, height + well - 0.08, z], [gap * 2, 0.08, 0.05], {}, 'fbu');

  // Skirting boards and the frame of the doorway.
  for (const [x, side] of [
    [-half, 1],
    [half, -1],
  ] as const) {
    // `side` points into the room: the board is moved by half its depth so that its back touches
    // the wall, and only the faces that can be seen from the room, the inner one and the top, are
    // requested.
    model.box(
      white,
      [x + 0.012 * side, 0, (front + back) / 2],
      [0.024, 0.14, front - back],
      { tint: [0.95, 0.95, 0.95] },
      side > 0 ? 'rt' : 'lt',
    );
  }
  // A width of 2.3 centred on 2.25 runs from the doorway's edge at 1.1 to the side wall at 3.4.
  // The door frame is deeper and stands in front of the ends.
  for (const x of [-2.25, 2.25]) model.box(white, [x, 0, back + 0.012], [2.3, 0.14, 0.024], {}, 'ft');
  for (const x of [-1.16, 1.16])
    model.box(oak, [x, 0, back + 0.02], [0.12, 3.02, 0.05], { wear: 0.3 }, 'lrft');
  model.box(oak, [0, 2.9, back + 0.02], [2.2, 0.12, 0.05], { wear: 0.3 }, 'ftu');

  // The paintings.
  const right = Math.PI / 2;
  // The yaw turns a picture into the room: `right` on the left wall, `-right` on the brick one and
  // 0 beside the doorway. The z values here, 2.1, -0.7 and -3.6, return in the scene's lamps, so
  // move a picture and its lamp together.
  painting(model, [-half, 1.72, 2.1], right, 1.5, 1.9, 0, oak);
  painting(model, [-half, 1.72, -0.7], right, 1.25, 1.65, 2, black);
  painting(model, [-half, 1.72, -3.6], right, 1.9, 1.5, 3, oak);
  painting(model, [half, 1.75, -3.4], -right, 1.2, 1.6, 1, black);
  painting(model, [half, 2.15, -0.6], -right, 0.8, 0.8, 4, oak);
  painting(model, [half, 1.28, -0.35], -right, 0.6, 0.75, 0, black);
  painting(model, [half, 1.5, 0.55], -right, 0.9, 1.25, 3, black);
  painting(model, [half, 1.72, 2.7], -right, 1.3, 1.3, 4, oak);
  painting(model, [-2.3, 1.75, back], 0, 1.05, 1.45, 1, oak);
  painting(model, [2.3, 1.75, back], 0, 1.05, 1.45, 4, black);

  // A long bench, and plinths with vases and sculptures.
  model.box(oak, [0, 0.4, 0.2], [0.5, 0.07, 2.2], { wear: 0.35 }, 'lrfbtu');
  for (const z of [-0.6, 1])
    for (const x of [-0.18, 0.18]) model.box(black, [x, 0, z], [0.04, 0.4, 0.04], {}, 'lrfb');
  // The bench's top is at 0.4 + 0.07, which is the height given to the cushion.
  cushion(model, '#b8503a', [0, 0.47, 0.75], 0.46, 0.9);
  const glaze = plaster('#2f7f86', 0.6);
  const bone = plaster('#f2eadb', 0.6);
  const bronze = metal('#9a6a3c', 0.15);
  // A plinth stands on the floor and does not carry its exhibit: the object on it has to be placed
  // at y = h by hand, as with the 1 of the first plinth and its vase.
  const plinth = (x: number, z: number, h: number, w = 0.42) =>
    model.box(white, [x, 0, z], [w, h, w], { wear: 0.08 });
  plinth(-1.9, -2.2, 1);
  // The last point turns inwards and down from the lip, from 0.54 to 0.53, which gives the mouth a
  // visible thickness.
  model.lathe(
    glaze,
    [-1.9, 1, -2.2],
    [
      [0.09, 0],
      [0.17, 0.12],
      [0.185, 0.24],
      [0.13, 0.38],
      [0.06, 0.46],
      [0.07, 0.54],
      [0.05, 0.53],
    ],
    24,
    { density: 1.6 },
  );
  plinth(1.95, -2, 0.85, 0.5);
  model.group([1.95, 0.85, -2], 0.5, () => {
    // 17 points for 16 steps: the last repeats the first and closes the ring at its top. The
    // doubled angle in z bends it out of its plane.
    const loop = Array.from({ length: 17 }, (_, i): Point => {
      const a = (i / 16) * Math.PI * 2;
      return [0.22 * Math.sin(a), 0.36 + 0.27 * Math.cos(a), 0.09 * Math.sin(a * 2)];
    });
    // The tube is 0.045 thick at both ends, so they match where the ring closes, and swells to
    // 0.08 halfway. That is the lowest point, at y = 0.09, where the bronze dips into the black
    // base.
    model.tube(bronze, loop, (t) => 0.045 + 0.035 * Math.sin(Math.PI * t) ** 2, 12, 40, { density: 1.5 });
    model.box(black, [0, 0, 0], [0.2, 0.05, 0.14]);
  });
  plinth(2.1, 1.5, 0.95);
  model.lathe(
    bone,
    [2.1, 0.95, 1.5],
    [
      [0.08, 0],
      [0.13, 0.06],
      [0.15, 0.18],
      [0.09, 0.3],
      [0.045, 0.36],
      [0.045, 0.48],
      [0.075, 0.52],
      [0.05, 0.5],
    ],
    24,
    { density: 1.6 },
  );
  // The large sculpture under the round skylight: stacked stones.
  model.lathe(
    white,
    [0, 0, middle],
    [
      [0.75, 0],
      [0.75, 0.3],
      [0.001, 0.3],
    ],
    32,
  );
  // Radius, base height, sideways shift and surface. A stone is 1.12 times its radius high, and
  // the next one starts slightly below its top: the first ends at 0.3 + 0.515 = 0.815 and the
  // second begins at 0.78. They sink into each other, so no light shows between them; a new radius
  // means new heights above it.
  const stones: [number, number, number, Surface][] = [
    [0.46, 0.3, 0, bone],
    [0.36, 0.78, 0.06, plaster('#c98a5b', 0.8)],
    [0.27, 1.16, -0.04, bone],
    [0.2, 1.45, 0.03, glaze],
    [0.13, 1.67, 0, plaster('#e0a94a', 0.6)],
  ];
  for (const [r, y, x, surface] of stones) {
    const profile = Array.from({ length: 11 }, (_, i): Point2 => {
      const a = (i / 10) * Math.PI;
      // Traces a flattened half circle from bottom to top. The minimum keeps the radius above zero
      // at the two poles.
      return [Math.max(0.001, r * Math.sin(a) ** 0.8), r * 0.56 * (1 - Math.cos(a))];
    });
    // The shift is added to both x and z, so the stones stray along a diagonal.
    model.lathe(surface, [x, y, middle + x], profile, 26, { density: 1.3 });
  }
  // Potted plants.
  pot(model, plaster('#e6ddd0', 0.6), [-2.75, 0, -5.2], 0.26, 0.5);
  // The leaves start 5 cm below the rim of the 0.5 high pot, which hides where they begin.
  blades(model, [-2.75, 0.45, -5.2], 34, 1.25, 0.1, ['#4f7a4a', '#3c6440', '#6a9358'], 3, 0.95);
  pot(model, plaster('#4a4743', 0.6), [2.85, 0, 3.9], 0.28, 0.55);
  blades(model, [2.85, 0.5, 3.9], 36, 1.35, 0.11, ['#47724a', '#38603d', '#5f8a55'], 8, 0.95);
  // Track lights.
  for (const x of [-1.7, 1.7]) {
    model.box(black, [x, height - 0.05, (from + to) / 2], [0.04, 0.05, to - from], { density: 0.5 }, 'lrfbu');
    // Places seven heads on each track, from z = -4.7 to 3.4.
    for (let z = from + 0.5; z < to; z += 1.35) {
      // The pivot is just under the track, and the sign makes the heads on the two tracks lean
      // opposite ways. The housing hangs below it in local coordinates, so it swings with the
      // tilt.
      model.tilt([x, height - 0.06, z], [0, 0, 1], x < 0 ? -0.6 : 0.6, () => {
        model.lathe(
          black,
          [0, -0.2, 0],
          [
            [0.036, 0],
            [0.04, 0.14],
            [0.012, 0.2],
          ],
          10,
        );
        // The glowing disc is a little narrower than the housing and 2 mm above its lower end,
        // which leaves a dark rim around it.
        model.disc(white, [0, -0.198, 0], 0.035, 10, { emissive: [1.8, 1.5, 1.1] }, true);
      });
    }
  }
}

const walk: Point[] = [
  [0.9, 1.6, 3.8],
  [1.2, 1.6, 2],
  [1.1, 1.6, 0],
  [0.9, 1.6, -2],
  [0.2, 1.6, -4],
  [0, 1.6, -6],
  [-1.4, 1.6, -7.2],
  [-1.2, 1.6, -3],
  [-1.2, 1.6, 1],
];

/**
 * Two lamps light the second room from opposite sides, and the nested loops add six more, three
 * per side, in the first room. They stand in for the fourteen modelled heads without matching
 * their positions. Each trailer has as many targets as path points; 'gallery-stones' repeats a
 * single target so that the camera stays on the sculpture while it moves around it.
 */
export const gallery: Scene = {
  name: 'gallery',
  title: 'Skylight Gallery',
  mapID: '8e2f4c17-3d5b-4b86-8c1a-2b7d9e40f102',
  exposure: 0.82,
  lighting: {
    rays: 160,
    sky: {
      top: scale(colour('#6fa5e0'), 3.4),
      horizon: scale(colour('#d6e6f2'), 3.2),
      ground: colour('#a09a90'),
      cloud: [3, 2.95, 2.9],
      clouds: 0.6,
      sun: [0.56, 0.78, 0.28],
      sunlight: [7.5, 6.4, 5],
    },
    lamps: [
      { at: [-1.9, 3.3, -7] as Point, light: [1.6, 1.3, 1] as Colour, size: 0.3 },
      { at: [1.9, 3.3, -9.4] as Point, light: [1.6, 1.3, 1] as Colour, size: 0.3 },
      ...[-1, 1].flatMap((side) =>
        [2.1, -0.7, -3.6].map((z) => ({
          at: [side * 1.75, 3.8, z] as Point,
          light: [0.75, 0.58, 0.4] as Colour,
          size: 0.12,
        })),
      ),
    ],
  },
  build,
  start: { position: [0.9, 1.6, 3.8], target: [0, 1.5, -4] },
  walk,
  anchors: [
    { position: [0.9, 1.6, 3.8], target: [-0.6, 1.5, -3] },
    { position: [1.3, 1.6, -4.6], target: [-2.6, 1.5, 0.6] },
    { position: [-1.6, 1.6, 0.4], target: [0.4, 1.5, -8] },
  ],
  trailers: {
    'gallery-walk': {
      path: [
        [0.6, 1.55, 4.2],
        [1, 1.55, 2.4],
        [0.9, 1.5, 0],
        [0.5, 1.5, -2.4],
        [0, 1.5, -4.6],
      ],
      targets: [
        [-1.8, 1.7, -1],
        [-2, 1.6, -2.5],
        [-1.2, 1.6, -5],
        [-0.2, 1.5, -7],
        [0, 1.3, -9],
      ],
    },
    'gallery-stones': {
      path: [
        [-1.9, 1.5, -6.9],
        [-1.2, 1.45, -6.5],
        [-0.1, 1.4, -6.3],
        [1, 1.4, -6.6],
        [1.8, 1.45, -7.3],
      ],
      targets: [
        [0, 1.15, -8.3],
        [0, 1.15, -8.3],
        [0, 1.15, -8.3],
        [0, 1.15, -8.3],
        [0, 1.15, -8.3],
      ],
    },
    'gallery-colours': {
      path: [
        [2.1, 1.6, 3.3],
        [1.7, 1.6, 2.3],
        [1.3, 1.6, 0.9],
        [1.1, 1.6, -0.5],
        [1, 1.6, -1.9],
      ],
      targets: [
        [-3.4, 1.45, 1.6],
        [-3.4, 1.45, 0.4],
        [-3.4, 1.45, -1.2],
        [-3.4, 1.45, -2.6],
        [-3.2, 1.45, -4.6],
      ],
    },
    'gallery-bricks': {
      path: [
        [-0.2, 1.55, -7],
        [-0.4, 1.55, -5.6],
        [-0.7, 1.5, -4],
        [-0.7, 1.5, -2.4],
        [-0.4, 1.55, -1],
      ],
      targets: [
        [0.8, 1.5, -3],
        [1.7, 1.5, -2],
        [2.6, 1.5, -0.8],
        [3.2, 1.5, 0.6],
        [3.2, 1.55, 2.4],
      ],
    },
  },
};
