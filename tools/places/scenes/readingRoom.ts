/*
 * Models a room lined with books and describes how it is lit and viewed. The build function adds
 * the shell, the windows, the furniture and the foliage outside to one model, with y up, the floor
 * at zero and walls taken from four shared bounds. Work along a wall or on a piece of furniture
 * happens in a group, whose callback uses local coordinates. The scene object repeats some of
 * these places in room coordinates for lamps and cameras, so moving furniture means changing both.
 */
import type { Model, Point, Point2 } from '../build/Model';
import { boards, cloth, metal, plaster, wood } from '../build/materials';
import { clamp, fbm, hash, noise, smoothstep } from '../build/noise';
import type { Scene } from '../build/Scene';
import { blend, colour, procedural, type Surface, scale } from '../build/Surface';
import { books, cushion } from './furniture';
import { arch, panes } from './openings';
import { painting } from './paintings';
import { blades, crown, pot } from './plants';

/**
 * The room spans x from -3 to 3 and z from -3.9 to 3.6, which makes it 7.5 m long.
 */
const [HALF, BACK, FRONT, HEIGHT] = [3, -3.9, 3.6, 3.7];

/** A knotted rug with borders and medallions. */
function rug(w: number, h: number): Surface {
  const [ground, edge, cream, gold, ink] = ['#7d2a2a', '#23394d', '#e6d3ae', '#c98f42', '#2c1b1c'].map(
    colour,
  ) as [
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
  ];
  return procedural(ground, (x, y) => {
    // The distance to the nearest edge; the border bands below are tested from the outside in.
    const out = Math.min(x, w - x, y, h - y);
    // Distances from the centre lines, which mirror the field into four equal quarters.
    const [u, v] = [Math.abs(x - w / 2), Math.abs(y - h / 2)];
    let c = ground;
    if (out < 0.03) c = cream;
    else if (out < 0.26) {
      c = edge;
      const t = (x + y) / 0.14;
      // Diamonds repeat every 0.14 m of x + y, centred at 0.145, the middle of the band. With x +
      // y = 0.21 and out = 0.2 the value is 0.42, which gives a gold rim; at out = 0.145 it is 0,
      // the cream core.
      const leaf = Math.abs((t % 1) - 0.5) + Math.abs((out - 0.145) / 0.13);
      if (leaf < 0.5) c = leaf < 0.22 ? cream : gold;
    } else if (out < 0.29) c = gold;
    else {
      // Below 1 this is a rhombus reaching 0.3 w and 0.34 h from the centre. Seven rings divide
      // it, so the index stays within 0 to 6: on a 2.5 m wide rug u = 0.3, v = 0 gives 0.4, ring
      // 2, gold.
      const star = u / (w * 0.3) + v / (h * 0.34);
      const ring = Math.floor(star * 7);
      if (star < 1) c = [cream, ground, gold, edge, ground, cream, edge][ring] as typeof c;
      else if (Math.hypot(((u * 5) % 1) - 0.5, ((v * 5) % 1) - 0.5) < 0.2) c = gold;
      else if (Math.hypot(((u * 5) % 1) - 0.5, ((v * 5) % 1) - 0.5) < 0.28) c = ink;
    }
    const knot = 0.75 + 0.35 * noise(x * 220, y * 90, 4) + 0.2 * fbm(x * 3, y * 3, 8, 3);
    return scale(c, knot);
  });
}

/** A filled bookcase, `width` by `height`, that faces +z in the current group. */
function bookcase(
  model: Model,
  timber: Surface,
  x: number,
  width: number,
  height: number,
  seed: number,
  from = 0,
): void {
  const depth = 0.32;
  for (const side of [-1, 1])
    model.box(
      timber,
      [x + (side * width) / 2, from, depth / 2],
      [0.05, height - from, depth],
      { wear: 0.25 },
      'lrf',
    );
  // The spacing is stretched to fit a whole number of compartments near 0.36 m. A case of 3.4 m
  // gets 9 of about 0.37 m; one from 2.1 to 3.4 m gets 3 of about 0.41 m.
  const shelves = Math.round((height - from - 0.1) / 0.36);
  const step = (height - from - 0.08) / shelves;
  for (let i = 0; i <= shelves; i++) {
    const y = from + 0.04 + i * step;
    model.box(timber, [x, y, depth / 2], [width - 0.05, 0.03, depth], { wear: 0.25 }, 'ftu');
    // There is one more board than there are compartments, so the top board holds nothing.
    if (i === shelves) break;
    // One hash decides the filling: below 0.12 the gap is on the left, from there to 0.25 on the
    // right, and above that the books take the full width.
    const roomy = hash(i, seed, 3);
    const inner = width - 0.06;
    const full = roomy < 0.25 ? inner * 0.62 : inner;
    const left = x - inner / 2 + (roomy < 0.12 ? inner - full : 0);
    // The seed differs for each shelf and case, because i stays far below 31.
    books(model, [left, y + 0.03, depth - 0.05], full, step - 0.05, seed * 31 + i);
    if (full < inner) {
      // The centre of the gap. In a case 1.14 m wide the gap is about 0.41 m, ample for a vase at
      // most 0.15 m across.
      const free = roomy < 0.12 ? x - inner / 2 + (inner - full) / 2 : x + inner / 2 - (inner - full) / 2;
      const hue = ['#3f7f80', '#d8a64b', '#e9dfca', '#a8503a'][Math.floor(hash(i, seed, 9) * 4)] as string;
      model.lathe(
        plaster(hue, 0.5),
        [free, y + 0.03, depth / 2 + 0.04],
        [
          [0.04, 0],
          [0.075, 0.06],
          [0.07, 0.13],
          [0.03, 0.18],
          [0.04, 0.21],
        ],
        14,
        { density: 1.4 },
      );
      model.quad(timber, [x - inner / 2, y + 0.03, 0.02], [inner, 0, 0], [0, step - 0.03, 0], {
        tint: [0.5, 0.5, 0.5],
      });
    }
  }
}

/** A deep armchair that faces +z. */
function armchair(model: Model, hex: string, timber: Surface): void {
  const velvet = cloth(hex, 0.004);
  // Builds a cushion from its full size. An exponent of 2 would give an ellipsoid; at 5 the middle
  // of an edge reaches 0.435 of the size from the centre, between 0.354 for the ellipsoid and 0.5
  // for a box.
  const soft = (at: Point, size: Point, exponent: number) =>
    model.sheet(
      velvet,
      [2 * (size[0] + size[2]), size[1] + size[2]],
      [24, 12],
      (u, v) => {
        const [a, b] = [u * Math.PI * 2, (v - 0.5) * Math.PI];
        const [x, y, z] = [Math.sin(a) * Math.cos(b), Math.sin(b), Math.cos(a) * Math.cos(b)];
        // A superellipsoid: a sphere inflated towards its bounding box.
        const radius =
          (Math.abs(x) ** exponent + Math.abs(y) ** exponent + Math.abs(z) ** exponent) ** (-1 / exponent) /
          2;
        // Adding 0.5 to the height alone makes the given point the middle of the underside, so
        // parts can be stacked by their lowest level.
        return [
          at[0] + size[0] * radius * x,
          at[1] + size[1] * (radius * y + 0.5),
          at[2] + size[2] * radius * z,
        ];
      },
      { density: 1.2 },
    );
  soft([0, 0.16, 0], [0.74, 0.28, 0.72], 5);
  soft([0, 0.4, 0.04], [0.56, 0.14, 0.62], 5);
  for (const x of [-0.37, 0.37]) soft([x, 0.16, 0.02], [0.17, 0.46, 0.76], 5);
  // The back leans by 0.16 radians, about 9 degrees. The tilt supplies the pivot, so the cushion
  // itself starts at the origin.
  model.tilt([0, 0.3, -0.3], [1, 0, 0], -0.16, () => soft([0, 0, 0], [0.74, 0.78, 0.2], 5));
  // The legs run up to 0.2 m, past the underside of the seat at 0.16 m, so no gap shows.
  for (const x of [-0.3, 0.3])
    for (const z of [-0.28, 0.3])
      model.tube(
        timber,
        [
          [x, 0, z],
          [x * 0.95, 0.2, z],
        ],
        0.02,
        6,
        1,
      );
}

/**
 * Adds all geometry in room coordinates, with groups for parts that are easier to place locally.
 * Several heights are sums of what lies below, for example a table top plus its thickness, so a
 * changed height has to be carried upwards.
 */
function build(model: Model): void {
  const walnut = wood('#7a4f33', 1.1);
  const floor = boards(['#a87b50', '#986d45', '#b4875a', '#8c623d'], 0.125, 1);
  const green = plaster('#8aa08c', 0.7);
  const cream = plaster('#efe4d0', 0.5);
  const brass = metal('#c79a4c', 0.05);
  const iron = metal('#2b2c2c', 0.1);
  const length = FRONT - BACK;

  // For this floor, and for the ceiling and plain walls below, the cross product of the two edges
  // points into the room. Swapping the edges would turn the face outwards.
  model.quad(floor, [-HALF, 0, FRONT], [HALF * 2, 0, 0], [0, 0, -length], {
    rotateGrain: true,
    density: 1.1,
  });
  model.quad(cream, [-HALF, HEIGHT, BACK], [HALF * 2, 0, 0], [0, 0, length], { density: 0.6 });
  // The beams touch the ceiling and start at z = -3.3; the last of the six is at 2.95, as the next
  // would lie beyond the front wall.
  for (let z = BACK + 0.6; z < FRONT; z += 1.25)
    model.box(walnut, [0, HEIGHT - 0.2, z], [HALF * 2, 0.2, 0.16], { density: 0.7 }, 'fbu');
  model.quad(green, [-HALF, 0, FRONT], [0, 0, -length], [0, HEIGHT, 0]);
  model.quad(green, [HALF, 0, FRONT], [-HALF * 2, 0, 0], [0, HEIGHT, 0], { density: 0.8 });
  // Two tall arched windows on the right, with a seat below the nearer one.
  const openings: Point2[] = [
    [1.1, 0.62],
    [4.3, 0.62],
  ];
  // Width and full height of each opening. The round head takes half the width, 0.85 m, which
  // leaves a straight part of 1.7 m.
  const [w, h] = [1.7, 2.55];
  // This quarter turn makes local x run from the back wall to the front and local z point into the
  // room, so negative z is outside. The opening at 1.1 spans room z from -2.8 to -1.1.
  model.group([HALF, 0, BACK], -Math.PI / 2, () => {
    model.polygon(
      green,
      [0, 0, 0],
      [1, 0, 0],
      [0, 1, 0],
      [
        [0, 0],
        [length, 0],
        [length, HEIGHT],
        [0, HEIGHT],
      ],
      openings.map(([x, y]) => arch(x, w, h, y)),
    );
    for (const [x, y] of openings) {
      const r = w / 2;
      // The grid covers only the straight part of the opening; the head is built separately below.
      panes(model, cream, cream, [x, y, 0], [w, h - r], [4, 3], 0.34, 0.03);
      model.sheet(cream, [0.34, Math.PI * r], [1, 20], (u, v) => [
        x + r - r * Math.cos(Math.PI * v),
        y + h - r + r * Math.sin(Math.PI * v),
        -0.34 * u,
      ]);
      // Spokes at 45, 90 and 135 degrees. They lie at -0.24, in line with the bars of the panes,
      // which sit at 0.7 of the 0.34 m depth.
      for (let i = 1; i < 4; i++) {
        const a = (Math.PI * i) / 4;
        model.tube(
          cream,
          [
            [x + r, y + h - r, -0.24],
            [x + r + r * Math.cos(a), y + h - r + r * Math.sin(a), -0.24],
          ],
          0.014,
          4,
          1,
          { noCollision: true },
        );
      }
      // A half ring at half the radius, which crosses the spokes.
      model.tube(
        cream,
        Array.from(
          { length: 9 },
          (_, i): Point => [
            x + r - r * 0.5 * Math.cos((Math.PI * i) / 8),
            y + h - r + r * 0.5 * Math.sin((Math.PI * i) / 8),
            -0.24,
          ],
        ),
        0.014,
        4,
        16,
        { noCollision: true },
      );
      // The top ends 3 mm above the bottom of the opening, so the two faces don't coincide.
      model.box(walnut, [x + r, y - 0.047, 0.06], [w + 0.24, 0.05, 0.24], { wear: 0.3 }, 'lrftu');
      // Curtains drawn aside.
      for (const side of [-1, 1]) {
        model.sheet(
          cloth('#c8763f', 0.006),
          [0.5, 3],
          [14, 6],
          (u, v) => {
            // The cloth is 0.44 m wide at the hem, narrowest a quarter of the way up and 0.54 m at
            // the top. With its middle 0.3 m outside the opening, its inner edge still clears the
            // opening by 3 cm.
            const squeeze = 0.34 + 0.2 * v ** 2 + 0.1 * (1 - v);
            return [
              x + r + side * (r + 0.3) + (u - 0.5) * squeeze,
              0.06 + v * 3.1,
              0.12 + 0.035 * Math.sin(u * 34) * (1 - 0.3 * v),
            ];
          },
          { noCollision: true, density: 0.9 },
        );
      }
      model.tube(
        brass,
        [
          [x - 0.65, 3.2, 0.12],
          [x + w + 0.65, 3.2, 0.12],
        ],
        0.016,
        8,
        1,
      );
    }
  });

  // Books up to the ceiling on the back wall and on half of the left one, with a ladder on a rail.
  model.quad(walnut, [-HALF, 0, BACK + 0.01], [HALF * 2, 0, 0], [0, HEIGHT, 0], {
    tint: [0.6, 0.6, 0.6],
    density: 0.4,
  });
  model.group([0, 0, BACK], 0, () => {
    for (let i = 0; i < 5; i++) {
      // The step of 1.19 is the width of 1.14 plus one side board of 0.05, so neighbouring cases
      // touch without overlapping.
      const x = -2.38 + i * 1.19;
      // The middle case starts at 2.1 m to leave room for the fireplace and for the mirror, which
      // ends at 2.06 m.
      if (i === 2) bookcase(model, walnut, x, 1.14, 3.4, i + 1, 2.1);
      else bookcase(model, walnut, x, 1.14, 3.4, i + 1);
    }
    model.box(walnut, [0, 3.4, 0.19], [HALF * 2, 0.12, 0.4], { wear: 0.2 }, 'fu');
    // A fireplace between the cases.
    const stone = plaster('#a99d8a', 0.8);
    // The arch starts at 0.001 instead of 0, so the hole doesn't share an edge with the outline
    // around it.
    model.polygon(
      stone,
      [0, 0, 0.34],
      [1, 0, 0],
      [0, 1, 0],
      [
        [-0.57, 0],
        [0.57, 0],
        [0.57, 1.22],
        [-0.57, 1.22],
      ],
      [arch(-0.36, 0.72, 0.82, 0.001)],
    );
    model.box(walnut, [0, 1.22, 0.22], [1.2, 0.07, 0.42], { wear: 0.4 }, 'lrftu');
    // The back of the hearth is wider and higher than the opening in front of it, so its edges
    // stay out of sight.
    model.quad(plaster('#2c2320', 1), [-0.4, 0, 0.04], [0.8, 0, 0], [0, 0.9, 0]);
    // The start point and the direction change with the side, so that both cheeks face the fire.
    for (const x of [-0.37, 0.37])
      model.quad(plaster('#3a2d27', 1), [x, 0, x < 0 ? 0.34 : 0.04], [0, 0, x < 0 ? -0.3 : 0.3], [0, 0.9, 0]);
    for (const [x, y, a] of [
      [-0.08, 0.07, 0.15],
      [0.1, 0.08, -0.2],
      [0.01, 0.17, 0.05],
    ] as const) {
      model.tube(
        walnut,
        [
          [x - 0.2, y, 0.2 + a * 0.3],
          [x + 0.2, y + a * 0.1, 0.2 - a * 0.3],
        ],
        0.045,
        8,
        1,
        { tint: [0.5, 0.4, 0.35] },
      );
    }
    for (let i = 0; i < 16; i++) {
      const x = -0.18 + 0.024 * i;
      // Flames at both ends stay at 0.14 m, while those in the middle can reach almost 0.34 m.
      const height = 0.14 + 0.2 * hash(i, 4) * Math.sin((i / 15) * Math.PI);
      model.leaf(
        plaster('#ffffff', 0.1),
        [x, 0.14, 0.18 + 0.07 * hash(i, 7)],
        [0.03 * (hash(i, 8) - 0.5), height, 0],
        [0.07, 0, 0.02 * (hash(i, 3) - 0.5)],
        { emissive: [1.1, 0.3 + 0.3 * hash(i, 5), 0.03] },
      );
    }
    // On the shelf above: a mirror, candlesticks, a small plant.
    const oval: Point2[] = Array.from({ length: 26 }, (_, i) => [
      0.36 * Math.cos((i / 26) * 6.2832),
      1.7 + 0.36 * Math.sin((i / 26) * 6.2832),
    ]);
    const glass = procedural([0.6, 0.62, 0.6], (x, y) =>
      blend(colour('#3c5356'), colour('#b9bda8'), clamp(0.3 + 0.5 * y + 0.35 * smoothstep(0.2, 0.5, x))),
    );
    model.polygon(glass, [0, 0, 0.05], [1, 0, 0], [0, 1, 0], oval, [], { offset: [0, 0] });
    // The first point is repeated to close the ring, because a tube is an open line whereas the
    // polygon joins its own ends.
    model.tube(
      brass,
      [...oval, oval[0] as Point2].map(([x, y]): Point => [x, y, 0.06]),
      0.022,
      6,
      40,
    );
    // The sticks stand at 1.29 m, the mantelpiece's 1.22 plus its thickness of 0.07.
    for (const x of [-0.45, 0.47]) {
      model.lathe(
        brass,
        [x, 1.29, 0.26],
        [
          [0.05, 0],
          [0.045, 0.012],
          [0.012, 0.03],
          [0.01, 0.15],
          [0.025, 0.17],
          [0.02, 0.18],
        ],
        12,
        { density: 1.4 },
      );
      // The candle begins where the stick ends, at 1.29 + 0.18.
      model.lathe(
        cream,
        [x, 1.47, 0.26],
        [
          [0.012, 0],
          [0.012, 0.14],
          [0.001, 0.145],
        ],
        8,
        { density: 1.4 },
      );
    }
  });
  // Here local x runs towards the back wall, so the negative positions lead from the corner into
  // the room, and local z points away from the left wall.
  model.group([-HALF, 0, BACK], Math.PI / 2, () => {
    // The first case begins about 0.4 m from the corner, which clears the cases on the back wall.
    // Seeds from 11 keep the books different from theirs.
    for (let i = 0; i < 3; i++) bookcase(model, walnut, -1.0 - i * 1.19, 1.14, 3.4, i + 11);
    model.box(walnut, [-2.2, 3.4, 0.19], [3.62, 0.12, 0.4], { wear: 0.2 }, 'lrfu');
    model.tube(
      brass,
      [
        [-0.45, 3.1, 0.4],
        [-3.95, 3.1, 0.4],
      ],
      0.016,
      8,
      1,
    );
    // The ladder leans on the rail.
    const foot: Point = [-2.9, 0, 1.05];
    // At the rail's height of 3.1 m the ladder is at z = 0.44, 4 cm in front of the rail's centre.
    // The two radii add up to 3.8 cm, so they all but touch.
    for (const x of [-0.2, 0.2])
      model.tube(
        walnut,
        [
          [foot[0] + x, 0, foot[2]],
          [foot[0] + x, 3.2, 0.42],
        ],
        0.022,
        6,
        1,
      );
    for (let i = 1; i < 10; i++) {
      // Rungs follow the same slope as the uprights: 0.63 is 1.05 - 0.42, so it has to change
      // together with either end.
      const t = i / 10;
      model.tube(
        walnut,
        [
          [foot[0] - 0.2, 3.2 * t, foot[2] - 0.63 * t],
          [foot[0] + 0.2, 3.2 * t, foot[2] - 0.63 * t],
        ],
        0.016,
        6,
        1,
      );
    }
  });

  // The rug, two chairs at a table with a lamp, a footstool with an open book.
  model.quad(rug(2.5, 3.5), [-1.35, 0.012, 1.6], [2.5, 0, 0], [0, 0, -3.5], { offset: [0, 0], density: 1.3 });
  // The armchair faces +z, so a positive angle here and a negative one for its partner turn both
  // towards the middle of the room.
  model.group([-1.05, 0, -1.1], 0.75, () => armchair(model, '#2f6b66', walnut));
  model.group([1.15, 0, -1.35], -0.7, () => {
    armchair(model, '#b8623c', walnut);
    cushion(model, '#ead9b4', [0, 0.75, -0.12], 0.4, 0.4, 0.09, 1.25);
  });
  model.group([0.1, 0, -1.75], 0, () => {
    model.lathe(
      walnut,
      [0, 0, 0],
      [
        [0.2, 0],
        [0.18, 0.03],
        [0.03, 0.07],
        [0.025, 0.5],
        [0.05, 0.54],
        [0.001, 0.54],
      ],
      16,
    );
    // The top rests on the foot at 0.54 m and is 0.03 m thick, which puts everything on the table
    // at 0.57 m.
    model.lathe(
      walnut,
      [0, 0.54, 0],
      [
        [0.001, 0],
        [0.27, 0],
        [0.28, 0.015],
        [0.27, 0.03],
        [0.001, 0.03],
      ],
      24,
      { wear: 0.2, density: 1.3 },
    );
    model.lathe(
      brass,
      [0.04, 0.57, -0.04],
      [
        [0.08, 0],
        [0.07, 0.02],
        [0.018, 0.05],
        [0.03, 0.12],
        [0.014, 0.2],
        [0.012, 0.34],
      ],
      14,
      { density: 1.4 },
    );
    // The lamp entry at [0.14, 0.98, -1.79] lies inside this shade: the group's position plus the
    // same offset of 0.04 and -0.04. Move both together.
    model.lathe(
      cloth('#f2dfb6', 0.006),
      [0.04, 0.86, -0.04],
      [
        [0.17, 0],
        [0.11, 0.2],
      ],
      20,
      { emissive: [1.1, 0.68, 0.3] },
    );
    model.box(plaster('#a34434', 0.4), [-0.12, 0.57, 0.1], [0.15, 0.03, 0.2], { density: 1.5 });
    model.group([-0.12, 0.6, 0.1], 0.3, () =>
      model.box(plaster('#34536b', 0.4), [0, 0, 0], [0.13, 0.025, 0.18], { density: 1.5 }),
    );
  });
  model.lathe(
    cloth('#c9a45b', 0.006),
    [0.05, 0.08, 0.1],
    [
      [0.24, 0],
      [0.28, 0.05],
      [0.28, 0.24],
      [0.23, 0.3],
      [0.001, 0.31],
    ],
    22,
  );
  // Four legs a quarter turn apart. They reach 0.1 m and so end 2 cm inside the stool, whose
  // underside is at 0.08 m.
  for (let i = 0; i < 4; i++) {
    const a = i * 1.57 + 0.5;
    model.tube(
      walnut,
      [
        [0.05 + Math.cos(a) * 0.18, 0, 0.1 + Math.sin(a) * 0.18],
        [0.05 + Math.cos(a) * 0.18, 0.1, 0.1 + Math.sin(a) * 0.18],
      ],
      0.018,
      6,
      1,
    );
  }
  // Lines of print repeat every 16 mm, with ink on the first 6 mm. Noise is read by line number,
  // so the breaks between words differ from line to line, and the fixed limits leave margins.
  const page = procedural([0.8, 0.75, 0.65], (x, y) => {
    const ink =
      y % 0.016 < 0.006 &&
      noise(x * 260, Math.floor(y / 0.016), 5) > 0.35 &&
      x > 0.02 &&
      x < 0.13 &&
      y > 0.02 &&
      y < 0.2;
    return scale(colour('#f3ead6'), ink ? 0.4 : 1);
  });
  // The book lies at 0.4 m, 1 cm above the top of the footstool at 0.39 m.
  model.group([0.05, 0.4, 0.1], 0.35, () => {
    for (const side of [-1, 1]) {
      model.sheet(
        page,
        [0.15, 0.22],
        [6, 1],
        (u, v) => {
          // The distance from the spine. Reversing it on the left keeps u running from left to
          // right on both pages, so both face upwards.
          const x = side > 0 ? u : 1 - u;
          // The page bulges between the spine and the outer edge. Without the minimum of 1 the
          // sine would turn negative near the edge, and a negative number to the power 0.7 is NaN.
          return [
            side * x * 0.15,
            0.012 + 0.03 * Math.sin(Math.PI * Math.min(1, x * 1.15)) ** 0.7,
            0.11 - v * 0.22,
          ];
        },
        { offset: [0, 0], density: 2.2 },
      );
    }
  });

  // A writing table at the left wall, a globe, plants at the windows, stacks of books on the floor.
  model.box(walnut, [-HALF + 0.42, 0.72, 2.2], [0.7, 0.05, 1.5], { wear: 0.4 }, 'lrfbtu');
  // Each leg stands 7 cm in from the edges of the table top.
  for (const x of [0.14, 0.7])
    for (const z of [1.52, 2.88])
      model.tube(
        walnut,
        [
          [-HALF + x, 0, z],
          [-HALF + x, 0.72, z],
        ],
        0.028,
        8,
        1,
      );
  model.group([-HALF + 0.42, 0.77, 1.8], 0.4, () => {
    model.lathe(
      walnut,
      [0, 0, 0],
      [
        [0.1, 0],
        [0.09, 0.02],
        [0.02, 0.04],
        [0.015, 0.09],
      ],
      14,
    );
    // Land appears where the noise exceeds 0.53, so raising this threshold gives more sea.
    const sea = procedural([0.2, 0.35, 0.4], (x, y) =>
      fbm(x * 9, y * 9, 4, 5) > 0.53 ? colour('#cfa868') : colour('#4f8490'),
    );
    model.lathe(
      sea,
      [0, 0.09, 0],
      Array.from(
        { length: 12 },
        (_, i): Point2 => [
          Math.max(0.001, 0.15 * Math.sin((i / 11) * Math.PI)),
          0.15 * (1 - Math.cos((i / 11) * Math.PI)),
        ],
      ),
      22,
      { offset: [1, 1], density: 1.6 },
    );
    // A half circle from the bottom to the top of the globe. Its centre at 0.24 is the globe's
    // base of 0.09 plus its radius of 0.15, and its radius of 0.17 leaves a gap of 2 cm.
    model.tube(
      brass,
      Array.from(
        { length: 11 },
        (_, i): Point => [0.17 * Math.cos(-1.6 + i * 0.32), 0.24 + 0.17 * Math.sin(-1.6 + i * 0.32), 0],
      ),
      0.007,
      5,
      18,
    );
  });
  // The first entry in the scene's lamps belongs to this lamp and sits close to the lower rim of
  // its shade, so the two have to move together.
  model.group([-HALF + 0.3, 0.77, 2.72], 0, () => {
    model.lathe(
      brass,
      [0, 0, 0],
      [
        [0.08, 0],
        [0.07, 0.015],
        [0.014, 0.04],
        [0.012, 0.36],
      ],
      14,
      { density: 1.4 },
    );
    model.lathe(
      plaster('#3f7a5e', 0.3),
      [0, 0.32, 0],
      [
        [0.17, 0],
        [0.15, 0.06],
        [0.05, 0.13],
      ],
      20,
      { density: 1.4, emissive: [0.12, 0.22, 0.1] },
    );
  });
  // Index 3 is the harbour. The quarter turn makes the picture face away from the left wall, and
  // the position is its centre.
  painting(model, [-HALF, 1.85, 2.1], Math.PI / 2, 1.15, 0.95, 3, brass);
  // The chair faces the writing table, turned away from it by 0.35 radians, about 20 degrees.
  model.group([-1.9, 0, 2.3], -Math.PI / 2 + 0.35, () => {
    model.box(cloth('#a34f3a'), [0, 0.44, 0], [0.44, 0.06, 0.42], {}, 'lrfbtu');
    for (const x of [-0.18, 0.18]) {
      model.tube(
        walnut,
        [
          [x, 0, 0.18],
          [x, 0.45, 0.17],
        ],
        0.02,
        6,
        1,
      );
      model.tube(
        walnut,
        [
          [x, 0, -0.22],
          [x, 0.45, -0.18],
          [x, 0.95, -0.26],
        ],
        0.02,
        6,
        6,
      );
    }
    // The slats move back by 0.12 for each metre of height, to follow the slanted rear posts.
    for (const y of [0.62, 0.76, 0.9])
      model.box(walnut, [0, y, -0.215 - (y - 0.6) * 0.12], [0.36, 0.06, 0.02], { wear: 0.4 }, 'lrfbtu');
  });
  // Each pass adds a book to the stack on the table and one to the stack on the floor. The height
  // step equals the book's thickness, so they rest on each other, and separate hash inputs twist
  // the stacks differently by up to half a radian.
  for (let i = 0; i < 5; i++) {
    const hue = ['#8c3b2e', '#d9cbb0', '#2f4a5c', '#c79a4b', '#4c6a4a'][i] as string;
    model.group([-HALF + 0.42, 0.77 + i * 0.034, 2.55], hash(i, 5) - 0.5, () =>
      model.box(plaster(hue, 0.4), [0, 0, 0], [0.18, 0.034, 0.25], { density: 1.4 }),
    );
    model.group([2.2, i * 0.04, -3.2], hash(i, 6) - 0.5, () =>
      model.box(plaster(hue, 0.4), [0, 0, 0], [0.2, 0.04, 0.28], { density: 1.4 }),
    );
  }
  pot(model, plaster('#3c5a6b', 0.6), [2.55, 0, -0.25], 0.2, 0.4);
  // The blades start at 0.36 m, the level of the soil at 0.9 of the pot's 0.4 m.
  blades(model, [2.55, 0.36, -0.25], 30, 0.95, 0.085, ['#4f7a4a', '#3c6440', '#6a9358'], 5, 0.95);
  pot(model, plaster('#c97a4c', 0.9), [2.6, 0, 3.2], 0.22, 0.42);
  crown(
    model,
    [2.6, 0.85, 3.2],
    [0.36, 0.42, 0.36],
    260,
    { palette: ['#4c7d45', '#62955a', '#39653a'], length: 0.13, aspect: 0.65 },
    7,
  );
  // The cord ends at 2.75 m, 1 cm inside the brass body, which reaches from 2.6 to 2.76 m.
  model.tube(
    iron,
    [
      [0, HEIGHT, 0.2],
      [0, 2.75, 0.2],
    ],
    0.006,
    4,
    1,
    { noCollision: true },
  );
  model.lathe(
    brass,
    [0, 2.6, 0.2],
    [
      [0.02, 0],
      [0.05, 0.04],
      [0.04, 0.12],
      [0.008, 0.16],
    ],
    12,
  );
  for (let i = 0; i < 5; i++) {
    // A fifth of a full turn. The single lamp entry at [0, 2.72, 0.2] stands for all five bulbs.
    const a = i * 1.2566;
    const [x, z] = [Math.cos(a) * 0.33, 0.2 + Math.sin(a) * 0.33];
    // The middle point is lower than both ends, so each arm sags before it rises to its bulb.
    model.tube(
      brass,
      [
        [0, 2.64, 0.2],
        [x * 0.6, 2.54, 0.2 + (z - 0.2) * 0.6],
        [x, 2.66, z],
      ],
      0.009,
      5,
      8,
    );
    model.lathe(
      plaster('#ffffff', 0.1),
      [x, 2.68, z],
      [
        [0.001, 0],
        [0.045, 0.04],
        [0.045, 0.07],
        [0.001, 0.11],
      ],
      12,
      { emissive: [1.5, 1.02, 0.55] },
    );
  }
  // Leaves outside the windows.
  const outside = { palette: ['#7f9a52', '#b9a34c', '#93ac5c', '#c98a3f'], length: 0.3, aspect: 0.6 };
  // The two crowns stand beyond the right wall at x = 3, roughly level with the two windows, and
  // share colours but not seeds.
  crown(model, [6.6, 1.4, -1.9], [1.6, 2.3, 1.6], 260, outside, 21);
  crown(model, [7, 1.6, 1.7], [1.7, 2.5, 1.7], 260, outside, 22);
}

/**
 * Positions here are in room coordinates and don't follow the groups in build. The start view
 * equals the first step of the walk and the first anchor, so all three have to change together.
 * The walk stays at an eye height of 1.6 m. Each trailer has as many targets as path points, five
 * of each. The sun has a positive x, the side on which the windows are, and the last lamp stands
 * just in front of the hearth.
 */
export const readingRoom: Scene = {
  name: 'reading_room',
  title: 'Reading Room',
  mapID: '71f0c6ad-4e38-4c95-a1b7-d93e2075ba05',
  exposure: 1.15,
  lighting: {
    rays: 160,
    sky: {
      top: scale(colour('#7d9fd0'), 2.2),
      horizon: scale(colour('#ffdcae'), 2.7),
      ground: scale(colour('#8a7a52'), 1.2),
      cloud: [2.8, 2.3, 1.8],
      clouds: 0.45,
      sun: [0.82, 0.42, 0.38],
      sunlight: [6.4, 4.5, 2.6],
    },
    lamps: [
      { at: [-HALF + 0.32, 1.08, 2.72], light: [0.75, 0.52, 0.27], size: 0.12 },
      { at: [0.14, 0.98, -1.79], light: [0.95, 0.58, 0.25], size: 0.14 },
      { at: [0, 2.72, 0.2], light: [1.7, 1.1, 0.55], size: 0.4 },
      { at: [0, 0.3, BACK + 0.5], light: [0.7, 0.27, 0.06], size: 0.2 },
    ],
  },
  build,
  start: { position: [0.3, 1.6, 3], target: [-0.2, 1.1, -2] },
  walk: [
    [0.3, 1.6, 3],
    [1.2, 1.6, 1.9],
    [1.6, 1.6, 0.4],
    [0.9, 1.6, -0.6],
    [-0.4, 1.6, -0.5],
    [-1.7, 1.6, 0.3],
    [-1.4, 1.6, 1.8],
  ],
  anchors: [
    { position: [0.3, 1.6, 3], target: [-0.2, 1.1, -2] },
    { position: [1.7, 1.6, 1.4], target: [-2.4, 1.2, -2] },
    { position: [-1.6, 1.6, 0.9], target: [2.6, 1.2, -1] },
  ],
  trailers: {
    'reading-room-evening': {
      path: [
        [1.2, 1.65, 3.2],
        [1, 1.55, 2.2],
        [0.6, 1.4, 1.2],
        [0.2, 1.25, 0.35],
        [0, 1.2, -0.3],
      ],
      targets: [
        [-1, 1.3, -1.4],
        [-0.9, 1.25, -2],
        [-0.5, 1.2, -2.8],
        [-0.1, 1.15, -3.4],
        [0, 1.15, -4],
      ],
    },
    'reading-room-window': {
      path: [
        [-1.9, 1.55, 2.4],
        [-1.4, 1.5, 1.8],
        [-0.8, 1.4, 1.2],
        [0, 1.35, 0.7],
        [0.8, 1.4, 0.4],
      ],
      targets: [
        [1.6, 1.2, -0.6],
        [2.2, 1.3, -0.9],
        [2.8, 1.4, -1.2],
        [3, 1.6, -1.5],
        [3, 1.7, -1.7],
      ],
    },
    'reading-room-shelves': {
      path: [
        [0.9, 0.9, 0.9],
        [0.5, 1.2, 0.5],
        [0, 1.6, 0.2],
        [-0.5, 2, 0.1],
        [-0.8, 2.35, 0.1],
      ],
      targets: [
        [-2.6, 1, -1.4],
        [-2.7, 1.3, -1.7],
        [-2.8, 1.7, -2],
        [-2.8, 2, -2.4],
        [-2.7, 2.1, -3],
      ],
    },
    'reading-room-desk': {
      path: [
        [1.5, 1.6, 0.4],
        [0.9, 1.55, 0.9],
        [0.2, 1.45, 1.4],
        [-0.4, 1.4, 1.7],
        [-0.9, 1.4, 1.9],
      ],
      targets: [
        [-1.6, 1.1, 1.2],
        [-2, 1.1, 1.6],
        [-2.5, 1.1, 1.9],
        [-2.9, 1.15, 2.1],
        [-3, 1.2, 2.2],
      ],
    },
  },
};
