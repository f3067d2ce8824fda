/*
 * Builds a gallery of two rooms from painted surfaces and simple shapes, and describes its light
 * and camera moves. `build` adds everything to the model it is given: first the shell with its
 * openings, then pictures, furniture, sculptures, plants and spots. The wall pictures are
 * functions that return a surface for a given size, and `picture` frames them. Lengths are in
 * metres with y up and the floor at 0; the second room lies towards negative z. Lamps and camera
 * paths in `gallery` are plain coordinates, so they have to be kept in step with the walls.
 */
import type { Flat, Model, Point } from '../build/Model';
import { brick, metal, plaster, tiles, wood } from '../build/materials';
import { clouds, hash, mix, noise, smooth } from '../build/noise';
import type { Scene } from '../build/Scene';
import { blend, type Colour, colour, drawn, type Surface, scale } from '../build/Surface';
import { cushion } from './furniture';
import { blades, pot } from './plants';

/**
 * The cast promises five colours without checking, so each list passed in needs five.
 */
const pick = (hexes: string[]) => hexes.map(colour) as [Colour, Colour, Colour, Colour, Colour];

/** Pictures for the walls, each painted from a few colours on `w` by `h` metres. */
const PICTURES: ((w: number, h: number) => Surface)[] = [
  // Hills in the mist.
  (w, h) => {
    const [sky, sun, far, middle, near] = pick(['#f3d9b8', '#f08c4a', '#9fa8b8', '#54708a', '#20384c']);
    return drawn(middle, (x, y) => {
      const [u, v] = [x / w, y / h];
      let c = blend(sky, sun, smooth(0.95, 0.35, v) * 0.45);
      // Offsets are turned back into metres, so the sun stays round on any format. At 1.5 m wide
      // its radius is 0.195 m.
      if (Math.hypot((u - 0.66) * w, (v - 0.66) * h) < 0.13 * w) c = sun;
      const ridges: [number, number, Colour][] = [
        [0.52, 3, far],
        [0.38, 4, middle],
        [0.2, 3, near],
      ];
      // Ridges go from far to near, and the later, lower ones paint over the earlier. `i` shifts
      // the noise so that their outlines differ.
      ridges.forEach(([base, step, tone], i) => {
        const ridge = base + 0.26 * (clouds(u * step + i * 5, i * 3.3, 9, 4) - 0.4);
        if (v < ridge) c = blend(tone, sky, smooth(0, 0.3, ridge - v) * 0.35);
      });
      return scale(c, 0.94 + 0.14 * noise(x * 190, y * 190, 3));
    });
  },
  // Cut paper: leaves and a moon.
  (w, h) => {
    const [ground, moon, green, rust, ink] = pick(['#efe4d2', '#f0b545', '#2f6b5a', '#c8502f', '#22333f']);
    return drawn(ground, (x, y) => {
      const [u, v] = [x / w - 0.5, y / h - 0.5];
      let c = ground;
      if (Math.hypot(u * w, (v - 0.2) * h) < 0.24 * w) c = moon;
      for (let i = 0; i < 7; i++) {
        // Seven leaves fan out from -1.2 to 1.2 radians, the middle one upright.
        const angle = -1.2 + i * 0.4;
        const [px, py] = [u * w, (v + 0.42) * h];
        // `along` and `side` measure from the leaves' shared root, 8% above the lower edge, along
        // the leaf and across it.
        const along = px * Math.sin(angle) + py * Math.cos(angle);
        const side = px * Math.cos(angle) - py * Math.sin(angle);
        // The middle leaf is 0.62 of the height long, the outermost 0.62 - 0.18 = 0.44.
        const long = h * (0.62 - 0.06 * Math.abs(i - 3));
        const t = along / long;
        // The power moves the widest point below the middle, to about 42% of the length.
        if (t > 0 && t < 1 && Math.abs(side) < 0.065 * w * Math.sin(Math.PI * t ** 0.8)) {
          // A vein 4 mm to either side of the axis keeps the colour of the ground.
          c = Math.abs(side) < 0.004 ? ground : ([green, rust, ink][i % 3] as Colour);
        }
      }
      return scale(c, 0.95 + 0.1 * noise(x * 160, y * 160, 5));
    });
  },
  // Fields of colour with soft edges.
  (w, h) => {
    const [ground, top, line, low] = pick(['#7c2f2a', '#e2763b', '#f4c06a', '#2d2440', '#000000']);
    return drawn(top, (x, y) => {
      const [u, v] = [x / w, y / h];
      const wobble = 0.02 * (clouds(x * 9, y * 9, 3, 4) - 0.5);
      const inside = smooth(0.05, 0.09, Math.min(u, 1 - u) + wobble);
      // One band: the product is high only between `from` and `to` and away from the sides. The
      // shared wobble makes the edges uneven.
      const block = (from: number, to: number) =>
        inside * smooth(from, from + 0.03, v + wobble) * smooth(to, to - 0.03, v + wobble);
      let c = ground;
      c = blend(c, low, block(0.06, 0.36) * 0.95);
      c = blend(c, line, block(0.4, 0.5) * 0.95);
      c = blend(c, top, block(0.54, 0.94) * 0.95);
      return scale(c, 0.85 + 0.3 * clouds(x * 7, y * 22, 8, 4));
    });
  },
  // A harbour in strokes of the brush.
  (w, h) => {
    const [sky, sea, dark, sail, glow] = pick(['#a9c9d6', '#2f7187', '#183a4c', '#f6ead2', '#f3b27a']);
    return drawn(sea, (x, y) => {
      const stroke = 0.05 * (noise(x * 26, y * 8, 2) - 0.5);
      const [u, v] = [x / w + stroke * 0.3, y / h + stroke];
      let c = v > 0.45 ? blend(glow, sky, smooth(0.45, 0.8, v)) : blend(dark, sea, smooth(0, 0.45, v));
      if (v < 0.45 && noise(x * 14, y * 60, 7) > 0.66) c = blend(c, glow, 0.6);
      for (const [at, size] of [
        [0.3, 0.3],
        [0.62, 0.2],
        [0.82, 0.13],
      ] as const) {
        const t = (v - 0.42) / size;
        // The sail's left edge moves in towards the mast as `t` rises. For the first, at 0.3 with
        // size 0.3, the foot runs from 0.195 to 0.32 and the tip is 0.02 wide.
        if (t > 0 && t < 1 && u > at - 0.35 * size * (1 - t) && u < at + 0.02) c = sail;
        if (v > 0.4 && v < 0.425 && Math.abs(u - at) < size * 0.4) c = dark;
      }
      return scale(c, 0.85 + 0.3 * noise(x * 30, y * 70, 9));
    });
  },
  // Rings and arcs.
  (w, h) => {
    const palette = pick(['#f0ebe0', '#1f4e79', '#e8a33d', '#c94b3b', '#7fb0a3']);
    return drawn(palette[0], (x, y) => {
      const cell = w / 3;
      const [column, row] = [Math.floor(x / cell), Math.floor(y / cell)];
      // Each cell takes one of its four corners as the centre of its arcs. The hash depends on the
      // cell alone, so all points of a cell agree.
      const [cx, cy] = [hash(column, row, 1) < 0.5 ? 0 : 1, hash(column, row, 2) < 0.5 ? 0 : 1];
      const far = Math.hypot(x / cell - column - cx, y / cell - row - cy);
      const ring = Math.floor(far * 4);
      // Beyond one cell width the ground shows. Otherwise ring 3 in column 1, row 2 gives (3 + 1 +
      // 4) % 5, colour 3. `Math.abs` keeps the index valid for negative columns or rows.
      const c = far > 1 ? palette[0] : (palette[Math.abs(ring + column + row * 2) % 5] as Colour);
      return scale(c, 0.93 + 0.14 * noise(x * 120, y * 120, 4 + h));
    });
  },
];

/**
 * Hangs a framed picture with its centre at `at`. Inside the group x runs along the wall and z out
 * of it, so `turn` alone fits it to a wall.
 */
function picture(
  model: Model,
  at: Point,
  turn: number,
  w: number,
  h: number,
  which: number,
  frame: Surface,
): void {
  const deep = 0.045;
  model.group(at, turn, () => {
    // The canvas lies 1 cm behind the front of the frame.
    model.quad(
      (PICTURES[which] as (typeof PICTURES)[0])(w, h),
      [-w / 2, -h / 2, deep - 0.01],
      [w, 0, 0],
      [0, h, 0],
      {
        density: 1.7,
        from: [0, 0],
      },
    );
    const edge = 0.035;
    const look = { wear: 0.4, density: 1.2 };
    for (const side of [-1, 1]) {
      // The uprights include the corners, so the bars above and below are just `w` wide. The
      // letters list the faces to build; the back, against the wall, is left out.
      model.box(
        frame,
        [(side * (w + edge)) / 2, -h / 2 - edge, deep / 2],
        [edge, h + 2 * edge, deep],
        look,
        'lrft',
      );
      model.box(frame, [0, side > 0 ? h / 2 : -h / 2 - edge, deep / 2], [w, edge, deep], look, 'ftu');
    }
  });
}

function build(model: Model): void {
  const white = plaster('#ece6dc', 0.5);
  const blush = plaster('#c98f7c', 0.6);
  const deep = plaster('#3f5b5c', 0.7);
  const old = brick(['#c9b7a4', '#d6c6b4', '#bda893', '#cdb9a6'], '#d9cdbd');
  const parquet = tiles(
    'gallery parquet',
    0.5,
    '#4a3220',
    (x, y, column, row) => {
      // Every other tile swaps its axes, so its strips run crosswise to those of its neighbours.
      const turned = (column + row) % 2 === 0;
      const [a, b] = turned ? [x, y] : [y, x];
      const strip = Math.floor(a * 5);
      const tone = 0.8 + 0.35 * hash(strip, column, row);
      // Noise twelve times finer across a strip than along it gives long fibres.
      const grain = noise(a * 60, b * 5, 7 + strip) - 0.5;
      // This is the distance to the nearer strip edge. At `a` = 0.21 it is min(0.05, 0.95) = 0.05,
      // beyond the dark joint of 0.02.
      const gap = smooth(0, 0.02, Math.min(a * 5 - strip, strip + 1 - a * 5));
      return scale(colour('#b07c4b'), tone * (1 + 0.35 * grain) * mix(0.45, 1, gap));
    },
    0.002,
  );
  const black = metal('#26262a', 0.05);
  const oak = wood('#b98a5a', 0.8);
  const [half, back, front, high] = [3.4, -6, 4.5, 4.1];

  // A quad is a corner and two edges, ordered so that their cross product points into the room:
  // (6.8, 0, 0) × (0, 0, -10.5) points up. Swapping the edges would turn the surface around.
  model.quad(parquet, [-half, 0, front], [half * 2, 0, 0], [0, 0, back - front], {
    density: 1.25,
    from: [0, 0],
  });
  // The long walls; the far one is open to a second room.
  model.quad(white, [-half, 0, front], [0, 0, back - front], [0, high, 0]);
  model.quad(old, [half, 0, back], [0, 0, front - back], [0, high, 0]);
  model.quad(white, [half, 0, front], [-half * 2, 0, 0], [0, high, 0], { density: 0.8 });
  // The hole starts 1 mm above the floor, so it does not touch the outline of the wall.
  const doorway: Flat[] = [
    [-1.1, 0.001],
    [1.1, 0.001],
    [1.1, 2.9],
    [-1.1, 2.9],
  ];
  model.cut(
    blush,
    [0, 0, back],
    [1, 0, 0],
    [0, 1, 0],
    [
      [-half, 0],
      [half, 0],
      [half, high],
      [-half, high],
    ],
    [doorway],
  );
  // The next three quads line the sides and top of the doorway through the thickness of the wall.
  const thick = 0.35;
  model.quad(white, [-1.1, 0, back], [0, 0, -thick], [0, 2.9, 0]);
  model.quad(white, [1.1, 0, back - thick], [0, 0, thick], [0, 2.9, 0]);
  model.quad(white, [-1.1, 2.9, back], [0, 0, -thick], [2.2, 0, 0]);
  // The second room ends at z = -10.2. Its floor starts at `back` and so covers the threshold,
  // while its walls start 0.35 m further in.
  const end = back - 4.2;
  model.quad(parquet, [-2.6, 0, back], [5.2, 0, 0], [0, 0, end - back], { from: [0, 0] });
  model.quad(deep, [-2.6, 0, end], [5.2, 0, 0], [0, 3.6, 0]);
  model.quad(deep, [-2.6, 0, back - thick], [0, 0, end - back + thick], [0, 3.6, 0]);
  model.quad(deep, [2.6, 0, end], [0, 0, back - end - thick], [0, 3.6, 0]);
  // This side of the dividing wall is three pieces around the door: two 1.5 m wide, and one
  // filling the 0.7 m from 2.9 up to the ceiling at 3.6.
  model.quad(deep, [2.6, 0, back - thick], [-1.5, 0, 0], [0, 3.6, 0]);
  model.quad(deep, [-1.1, 0, back - thick], [-1.5, 0, 0], [0, 3.6, 0]);
  model.quad(deep, [1.1, 2.9, back - thick], [-2.2, 0, 0], [0, 0.7, 0]);
  // Light from above: a round opening in the second room, a long one in the first.
  const middle = (back + end) / 2;
  // The circle has 24 points without repeating the first.
  const eye: Flat[] = Array.from({ length: 24 }, (_, i) => [
    1.1 * Math.cos((i / 24) * Math.PI * 2),
    middle + 1.1 * Math.sin((i / 24) * Math.PI * 2),
  ]);
  const low = back - thick;
  // The axes x and z have a cross product that points down, so the ceiling faces the room.
  model.cut(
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
    [eye],
  );
  // The shaft above the opening uses the same radius and 24 steps, so its lower edge meets the
  // hole. 6.9 is its circumference, 2π × 1.1.
  model.sheet(white, [6.9, 0.5], [24, 1], (u, v) => [
    1.1 * Math.cos(u * Math.PI * 2),
    3.6 + 0.5 * v,
    middle + 1.1 * Math.sin(u * Math.PI * 2),
  ]);
  const [gap, from, to] = [0.85, -5.2, 3.6];
  model.cut(
    white,
    [0, high, 0],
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
  // Four walls rise 0.55 m above the slot, and the top stays open to the sky.
  const well = 0.55;
  model.quad(white, [-gap, high, to], [0, 0, from - to], [0, well, 0]);
  model.quad(white, [gap, high, from], [0, 0, to - from], [0, well, 0]);
  model.quad(white, [-gap, high, from], [gap * 2, 0, 0], [0, well, 0]);
  model.quad(white, [gap, high, to], [-gap * 2, 0, 0], [0, well, 0]);
  // Steps of 1.1 divide the 8.8 m slot into eight panes.
  for (let z = from + 1.1; z < to; z += 1.1)
    model.box(black, [0, high + well - 0.08, z], [gap * 2, 0.08, 0.05], {}, 'fbu');

  // Skirting boards and the frame of the doorway.
  for (const [x, side] of [
    [-half, 1],
    [half, -1],
  ] as const) {
    // The board's centre is moved in by half its thickness, so its back touches the wall.
    model.box(
      white,
      [x + 0.012 * side, 0, (front + back) / 2],
      [0.024, 0.14, front - back],
      { tint: [0.95, 0.95, 0.95] },
      side > 0 ? 'rt' : 'lt',
    );
  }
  // Each board spans 1.1 to 3.4 from the middle, from doorway to side wall.
  for (const x of [-2.25, 2.25]) model.box(white, [x, 0, back + 0.012], [2.3, 0.14, 0.024], {}, 'ft');
  // The posts are 2.9 + 0.12 high, so the lintel below fits between them.
  for (const x of [-1.16, 1.16])
    model.box(oak, [x, 0, back + 0.02], [0.12, 3.02, 0.05], { wear: 0.3 }, 'lrft');
  model.box(oak, [0, 2.9, back + 0.02], [2.2, 0.12, 0.05], { wear: 0.3 }, 'ftu');

  // The hanging.
  const right = Math.PI / 2;
  // A quarter turn makes a picture on the left wall face the room; the right wall needs the
  // opposite turn and the back wall none. Heights are those of the picture's centre.
  picture(model, [-half, 1.72, 2.1], right, 1.5, 1.9, 0, oak);
  picture(model, [-half, 1.72, -0.7], right, 1.25, 1.65, 2, black);
  picture(model, [-half, 1.72, -3.6], right, 1.9, 1.5, 3, oak);
  picture(model, [half, 1.75, -3.4], -right, 1.2, 1.6, 1, black);
  picture(model, [half, 2.15, -0.6], -right, 0.8, 0.8, 4, oak);
  picture(model, [half, 1.28, -0.35], -right, 0.6, 0.75, 0, black);
  picture(model, [half, 1.5, 0.55], -right, 0.9, 1.25, 3, black);
  picture(model, [half, 1.72, 2.7], -right, 1.3, 1.3, 4, oak);
  picture(model, [-2.3, 1.75, back], 0, 1.05, 1.45, 1, oak);
  picture(model, [2.3, 1.75, back], 0, 1.05, 1.45, 4, black);

  // A long bench, plinths with thrown and carved pieces.
  model.box(oak, [0, 0.4, 0.2], [0.5, 0.07, 2.2], { wear: 0.35 }, 'lrfbtu');
  for (const z of [-0.6, 1])
    for (const x of [-0.18, 0.18]) model.box(black, [x, 0, z], [0.04, 0.4, 0.04], {}, 'lrfb');
  cushion(model, '#b8503a', [0, 0.47, 0.75], 0.46, 0.9);
  const glaze = plaster('#2f7f86', 0.6);
  const bone = plaster('#f2eadb', 0.6);
  const bronze = metal('#9a6a3c', 0.15);
  // Pieces placed on a plinth must repeat its height `h` as their own y.
  const plinth = (x: number, z: number, h: number, w = 0.42) =>
    model.box(white, [x, 0, z], [w, h, w], { wear: 0.08 });
  plinth(-1.9, -2.2, 1);
  // The profile lists radius and height from the foot upwards; the last point turns in and down to
  // form a lip.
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
    // The seventeenth point falls on the first and closes the loop.
    const loop = Array.from({ length: 17 }, (_, i): Point => {
      const a = (i / 16) * Math.PI * 2;
      return [0.22 * Math.sin(a), 0.36 + 0.27 * Math.cos(a), 0.09 * Math.sin(a * 2)];
    });
    // The tube is 0.045 thick in radius at both ends, so the seam matches, and 0.08 halfway.
    // There, at the bottom, it reaches down to 0.01 and sinks into the black foot.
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
  // The large piece under the round light: stacked stones.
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
  // Radius, height of the foot, sideways shift and surface. A stone is 1.12 radii high, so the
  // first ends at 0.815 and the next starts at 0.78; this overlap avoids gaps and must be kept
  // when sizes change.
  const stones: [number, number, number, Surface][] = [
    [0.46, 0.3, 0, bone],
    [0.36, 0.78, 0.06, plaster('#c98a5b', 0.8)],
    [0.27, 1.16, -0.04, bone],
    [0.2, 1.45, 0.03, glaze],
    [0.13, 1.67, 0, plaster('#e0a94a', 0.6)],
  ];
  for (const [r, y, x, surface] of stones) {
    // Half a circle from foot to top, flattened to 0.56. The lower limit keeps the radius above
    // zero at both poles.
    const profile = Array.from({ length: 11 }, (_, i): Flat => {
      const a = (i / 10) * Math.PI;
      return [Math.max(0.001, r * Math.sin(a) ** 0.8), r * 0.56 * (1 - Math.cos(a))];
    });
    // The shift is applied to x and z alike, so stones move diagonally.
    model.lathe(surface, [x, y, middle + x], profile, 26, { density: 1.3 });
  }
  // Something green by the door.
  pot(model, plaster('#e6ddd0', 0.6), [-2.75, 0, -5.2], 0.26, 0.5);
  blades(model, [-2.75, 0.45, -5.2], 34, 1.25, 0.1, ['#4f7a4a', '#3c6440', '#6a9358'], 3, 0.95);
  pot(model, plaster('#4a4743', 0.6), [2.85, 0, 3.9], 0.28, 0.55);
  blades(model, [2.85, 0.5, 3.9], 36, 1.35, 0.11, ['#47724a', '#38603d', '#5f8a55'], 8, 0.95);
  // Rails with small spots.
  for (const x of [-1.7, 1.7]) {
    model.box(black, [x, high - 0.05, (from + to) / 2], [0.04, 0.05, to - from], { density: 0.5 }, 'lrfbu');
    // Seven spots per rail, from z = -4.7 to 3.4.
    for (let z = from + 0.5; z < to; z += 1.35) {
      // The two rows lean opposite ways by 0.6 radians, about 34 degrees.
      model.tilt([x, high - 0.06, z], [0, 0, 1], x < 0 ? -0.6 : 0.6, () => {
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
        // The glowing disc sits 2 mm inside the lower rim.
        model.disc(white, [0, -0.198, 0], 0.035, 10, { glow: [3, 2.6, 2] }, true);
      });
    }
  }
}

/**
 * Points at an eye height of 1.6 m; the way into the second room crosses the doorway at x = 0.
 */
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
 * Two sides times three depths make six lamps, set apart from the spots modelled in `build`, so
 * moving the rails does not move the light. The trailer names no `seconds`, `lens` or `ring`, so
 * the film page takes 6.5 seconds, a lens of 62 and an open path that is faded into its start.
 */
export const gallery: Scene = {
  name: 'gallery',
  title: 'Skylight Gallery',
  mapID: '8e2f4c17-3d5b-4b86-8c1a-2b7d9e40f102',
  exposure: 0.95,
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
    lamps: [-1, 1].flatMap((side) =>
      [2.1, -0.7, -3.6].map((z) => ({
        at: [side * 1.75, 3.8, z] as Point,
        light: [0.75, 0.58, 0.4] as Colour,
        size: 0.12,
      })),
    ),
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
      look: [
        [-1.8, 1.7, -1],
        [-2, 1.6, -2.5],
        [-1.2, 1.6, -5],
        [-0.2, 1.5, -7],
        [0, 1.3, -9],
      ],
    },
  },
};
