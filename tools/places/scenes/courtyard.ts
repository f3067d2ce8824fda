/*
 * Builds a walled courtyard from static geometry and pairs it with its lighting and camera paths
 * in one scene object. `build` makes the main materials, then works from the floor and arcade to
 * the side walls, roof, fountain, plants and furniture, adding each piece to the model it is
 * given. The fountain stands at the origin with y up, the arcade at z = -4.5 and the gate at z =
 * 4.5. Many positions are literal numbers that follow from those bounds, so moving a wall also
 * means adjusting the openings, plants and camera points near it.
 */
import type { Model, Point, Point2 } from '../build/Model';
import { ashlar, boards, metal, pantiles, plaster, tiles, water, wood } from '../build/materials';
import type { Scene } from '../build/Scene';
import { colour, scale } from '../build/Surface';
import { cushion } from './furniture';
import { arch, archivolt, reveal } from './openings';
import { ball, blades, creeper, crown, pot, tree } from './plants';

const CITRUS = { palette: ['#4f7a2c', '#6b963a', '#39601f', '#86ab49'], length: 0.12, aspect: 0.45 };
/**
 * The potted flowers spread this object and override the leaf length and both blossom values, so a
 * change to the palette or aspect reaches them as well as the creepers.
 */
const BOUGAINVILLEA = {
  palette: ['#4f7a33', '#39602a', '#6d9440'],
  length: 0.115,
  aspect: 0.7,
  blossom: '#d8488a',
  blossomFraction: 0.6,
};
const HERBS = { palette: ['#7f9c62', '#5f8148', '#9cb27a'], length: 0.07, aspect: 0.4 };

function build(model: Model): void {
  const wall = plaster('#e2c6a2', 1.3);
  const pale = plaster('#ead9bd', 0.9);
  const stone = ashlar('#d8c4a0', 0.25, 0.5);
  const paving = ashlar('#cfae86', 0.5, 0.5, 0.008);
  const clay = plaster('#b9633c', 1.3);
  const oak = wood('#7b5433');
  const bark = wood('#6f5a45', 1.6);
  const iron = metal('#2d2b2b', 0.3);
  const blue = boards(['#2f6f86', '#2a667d', '#34788f'], 0.125);
  // The outlines of the side and front walls repeat these bounds as plain numbers: 9 is `front -
  // back` and 8 is `half * 2`. Change them together.
  const [half, back, front, height] = [4, -4.5, 4.5, 4.6];

  // The floor, with a band of patterned tiles around the fountain.
  const [ink, cream, ochre, sea] = ['#1f4e6b', '#efe3cb', '#d99a3d', '#5fa39b'].map(colour) as [
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
    ReturnType<typeof colour>,
  ];
  // Folding x and y around the centre makes the four quarters of the tile alike, and the first
  // matching test wins. At (0.9, 0.9) the corner distance is 0.14, giving ochre, which joins the
  // neighbouring tiles into a full dot. At (0.75, 0.5) a is 0.25 and b is 0, so the point falls
  // inside the star and is ink; at (0.81, 0.5) it has just left the star and lands in its cream
  // border.
  const star = tiles('courtyard star', 0.25, '#b9a789', (x, y) => {
    const [a, b] = [Math.abs(x - 0.5), Math.abs(y - 0.5)];
    const radius = Math.hypot(a, b);
    const corner = Math.hypot(0.5 - a, 0.5 - b);
    if (corner < 0.16) return ochre;
    if (corner < 0.22) return cream;
    if (Math.max(a, b) + Math.min(a, b) * 0.9 < 0.3) return radius < 0.1 ? ochre : ink;
    if (Math.max(a, b) < 0.33 && a + b < 0.5) return cream;
    return sea;
  });
  // The order of the two edges sets which way a quad faces: x crossed with -z points up here,
  // while the gallery ceiling uses +z for its second edge and points down. Swapping the edges
  // would turn the surface over.
  model.quad(paving, [-half, 0, front], [half * 2, 0, 0], [0, 0, back - front]);
  // Raised by 4 mm so that it does not share a plane with the paving underneath.
  model.quad(star, [-1.75, 0.004, 1.75], [3.5, 0, 0], [0, 0, -3.5], { density: 1.5, offset: [0, 0] });

  // Back wall: an arcade with a shaded gallery behind it.
  const arches: Point2[][] = [-3.5, -1.1, 1.3].map((x) => arch(x, 2.2, 3.05, 0));
  // The arches reach the floor, so they are traced as notches in the wall's outline instead of
  // being cut as holes. The outline follows the floor from the left, climbs over each opening in
  // turn and comes back along the top.
  const outline: Point2[] = [[-half, 0]];
  for (const opening of arches) {
    // An arch lists its two feet first and then its head from right to left, hence the reversal.
    // The rest pattern makes `head` a new array, so reversing it leaves `arches` untouched.
    const [left, right, ...head] = opening as [Point2, Point2, ...Point2[]];
    outline.push(left, ...head.reverse(), right);
  }
  outline.push([half, 0], [half, height], [-half, height]);
  model.polygon(wall, [0, 0, back], [1, 0, 0], [0, 1, 0], outline);
  for (const x of [-3.5, -1.1, 1.3]) {
    reveal(model, pale, [x, 0, back], 2.2, 3.05, 0.42);
    // The bands overlap, so offset the outer ones to avoid z-fighting.
    archivolt(model, stone, [x, 0, x === -1.1 ? back : back - 0.002], 2.2, 3.05, 0.16);
  }
  // The openings end at -1.3 and start again at -1.1, so x = 1.2 on either side is the middle of a
  // pier. The block is wider and deeper than the pier and shows as a plinth around its foot.
  for (const x of [-1.2, 1.2]) model.box(stone, [x, 0, back - 0.21], [0.32, 0.3, 0.5], { wear: 0.15 });
  model.quad(paving, [-half, 0, back], [half * 2, 0, 0], [0, 0, -2.2]);
  model.quad(plaster('#cc9c78', 1), [-half, 0, back - 2.2], [half * 2, 0, 0], [0, 3.4, 0]);
  // The ceiling ends just behind the wall's face, or its edge would show through.
  model.quad(boards(['#8a6442', '#7a5638'], 0.25), [-half, 3.4, back - 2.205], [half * 2, 0, 0], [0, 0, 2.2]);
  model.quad(wall, [-half, 0, back], [0, 0, -2.2], [0, 3.4, 0]);
  model.quad(wall, [half, 0, back - 2.2], [0, 0, 2.2], [0, 3.4, 0]);
  // Waist-high tiling around the gallery.
  const dado = { offset: [0, 0] as const, density: 1.1 };
  // The three tiled strips each stand 1 cm in front of the wall they cover, so that tile and
  // plaster do not coincide.
  model.quad(star, [-half, 0, back - 2.19], [half * 2, 0, 0], [0, 1, 0], dado);
  model.box(stone, [0, 1, back - 2.17], [half * 2, 0.06, 0.06], {}, 'ftu');
  model.quad(star, [-half + 0.01, 0, back], [0, 0, -2.2], [0, 1, 0], dado);
  model.quad(star, [half - 0.01, 0, back - 2.2], [0, 0, 2.2], [0, 1, 0], dado);
  // A blue door at the end of the gallery's middle axis.
  model.box(oak, [0, 0, back - 2.16], [1.3, 2.35, 0.1], {}, 'lrft');
  // The layers step towards the viewer: the frame's front is at `back - 2.11`, the door's at `back
  // - 2.07` and the iron bands' at `back - 2.05`. Moving one of them alone can bury it in the
  // next.
  model.box(blue, [0, 0.02, back - 2.1], [1.1, 2.22, 0.06], { rotateGrain: true, wear: 0.5 }, 'lrft');
  for (const y of [0.35, 1.15, 1.95]) model.box(iron, [0, y, back - 2.06], [1, 0.05, 0.02]);
  model.lathe(
    iron,
    [0.4, 1.02, back - 2.03],
    [
      [0.001, 0],
      [0.035, 0.02],
      [0.035, 0.05],
      [0.001, 0.07],
    ],
    8,
  );

  // Side walls, a window with shutters on the left and the stair on the right.
  model.polygon(
    wall,
    [-half, 0, front],
    [0, 0, -1],
    [0, 1, 0],
    [
      [0, 0],
      [9, 0],
      [9, height],
      [0, height],
    ],
    [
      [
        [3.9, 1.2],
        [4.9, 1.2],
        [4.9, 2.6],
        [3.9, 2.6],
      ],
    ],
  );
  // The wall's outline runs from the front towards -z, so the hole from 3.9 to 4.9 lies between z
  // = 0.6 and z = -0.4. The sill is centred on that span at z = 0.1, and the quads below line the
  // recess using the same limits.
  model.box(stone, [-half + 0.04, 1.083, 0.1], [0.2, 0.12, 1.3], { wear: 0.2 }, 'lrfbtu');
  model.quad(plaster('#4a3a2e'), [-half - 0.25, 1.2, 0.6], [0, 0, -1], [0, 1.4, 0]);
  model.quad(pale, [-half, 1.2, 0.6], [-0.25, 0, 0], [0, 1.4, 0]);
  model.quad(pale, [-half - 0.25, 1.2, -0.4], [0.25, 0, 0], [0, 1.4, 0]);
  model.quad(pale, [-half, 2.6, 0.6], [-0.25, 0, 0], [0, 0, -1]);
  for (const [z, yaw] of [
    [0.63, 0.35],
    [-0.43, -0.35],
  ] as const) {
    // The group's origin acts as the hinge: the panel is shifted by half its width, away from the
    // window, so its inner edge stays at the origin when the yaw turns it. Opposite yaws make the
    // two shutters mirror each other.
    model.group([-half + 0.03, 1.2, z], yaw, () => {
      model.box(
        blue,
        [0.02, 0, z > 0 ? 0.25 : -0.25],
        [0.035, 1.4, 0.5],
        { rotateGrain: true, wear: 0.5 },
        'lrfbtu',
      );
    });
  }
  model.quad(wall, [half, 0, back], [0, 0, front - back], [0, height, 0]);
  // This outline runs towards -x from the right-hand corner, so the arch that starts at 3.1 and is
  // 1.8 wide spans x = 0.9 to -0.9. Its foot is at 0.001 rather than 0 to keep the hole strictly
  // inside the outline.
  model.polygon(
    wall,
    [half, 0, front],
    [-1, 0, 0],
    [0, 1, 0],
    [
      [0, 0],
      [8, 0],
      [8, height],
      [0, height],
    ],
    [arch(3.1, 1.8, 2.8, 0.001)],
  );
  model.quad(paving, [-0.9, 0, front + 0.5], [1.8, 0, 0], [0, 0, -0.5]);

  // Half a turn lets the gate be described as if it were seen from the front, like the arcade.
  // Local -z then points out of the courtyard, and the leaf at -0.34 sits near the far end of the
  // 0.35 deep opening.
  model.group([0, 0, front], Math.PI, () => {
    reveal(model, pale, [-0.9, 0, 0], 1.8, 2.8, 0.35);
    archivolt(model, stone, [-0.9, 0, 0], 1.8, 2.8, 0.16);
    model.polygon(blue, [0, 0, -0.34], [1, 0, 0], [0, 1, 0], arch(-0.9, 1.8, 2.8), [], { rotateGrain: true });
    // A thin upright strip over the single leaf makes it read as a pair of doors.
    model.box(iron, [0, 0, -0.33], [0.025, 2.75, 0.02], {}, 'lrf');
    for (const y of [0.35, 1.9]) model.box(iron, [0, y, -0.33], [1.7, 0.05, 0.02], {}, 'ftu');
    for (const x of [-0.12, 0.12])
      model.tube(
        iron,
        [
          [x, 1.1, -0.3],
          [x, 1.3, -0.3],
        ],
        0.014,
        6,
        1,
      );
  });
  // Tiled copings all around, one row of roof over the arcade.
  const roof = pantiles(['#c4693f', '#b4572f', '#d07f51', '#a8552f']);
  model.quad(roof, [-half, height + 0.05, back + 0.45], [half * 2, 0, 0], [0, 0.42, -1.2], {
    offset: [0, 0],
  });
  model.quad(roof, [half - 0.3, height + 0.02, front], [0, 0, back - front], [0.8, 0.3, 0], {
    offset: [0, 0],
  });
  model.quad(roof, [-half + 0.3, height + 0.02, back], [0, 0, front - back], [-0.8, 0.3, 0], {
    offset: [0, 0],
  });
  // Closes the underside of the roof's overhang, sharing its front edge at `back + 0.45`.
  model.quad(oak, [-half, height + 0.05, back], [half * 2, 0, 0], [0, 0, 0.45]);
  // Gives 16 rafters, from x = -3.8 to 3.7, so the row starts and ends clear of the side walls.
  for (let x = -3.8; x < 4; x += 0.5)
    model.box(oak, [x, height - 0.09, back + 0.2], [0.09, 0.12, 0.42], {}, 'lrfu');

  // The fountain: an octagonal basin and a bowl on a pedestal.
  const rim: Point2[] = [
    [1.08, 0],
    [1.08, 0.42],
    [1.16, 0.44],
    [1.16, 0.52],
    [0.92, 0.52],
    [0.92, 0.2],
  ];
  // A profile lists pairs of radius and height. This one climbs the outside, crosses the rim and
  // goes down the inside to 0.2, and the eight segments make the basin octagonal.
  model.lathe(stone, [0, 0, 0], rim, 8, { density: 1.3, wear: 0.1 });
  // The radius is slightly more than the basin's inner 0.92, so the edge of the water disappears
  // into the stone. The outer faces are still about 1.0 from the centre at their nearest, which
  // keeps the disc from poking through.
  model.disc(water('#1d5a5e', '#a9d8d4', 0.8), [0, 0.4, 0], 0.94, 16, { density: 1.4 });
  model.lathe(
    stone,
    [0, 0.2, 0],
    [
      [0.2, 0],
      [0.13, 0.3],
      [0.1, 0.55],
      [0.16, 0.68],
      [0.44, 0.82],
      [0.5, 0.9],
      [0.46, 0.92],
      [0.2, 0.82],
    ],
    16,
    { density: 1.5 },
  );
  // The bowl is based at y = 0.2, which puts its rim at 1.12 and this water just below it. As in
  // the basin, the disc's edge runs into the stone and leaves no gap.
  model.disc(water('#2a6a6c', '#c3e6e0', 1), [0, 1.075, 0], 0.42, 16, { density: 1.5 });
  model.lathe(
    stone,
    [0, 1, 0],
    [
      [0.05, 0],
      [0.05, 0.14],
      [0.09, 0.2],
      [0.07, 0.28],
      [0.001, 0.34],
    ],
    10,
    { density: 1.5 },
  );

  // Citrus trees in large pots, and small pots along the walls.
  const lemon = scale(colour('#f2c230'), 1);
  for (const [x, z, seed] of [
    [-2.9, -3.2, 2],
    [2.95, -3.25, 5],
    [3, 2.9, 8],
  ] as const) {
    pot(model, clay, [x, 0, z], 0.36, 0.6);
    tree(model, bark, [x, 0.5, z], 1.9, 0.75, 760, CITRUS, seed);
    // Steps of the angle, radius and height that do not line up scatter the fruit without random
    // numbers, so a tree looks the same after each build. For i = 1 the radius is 0.36 + 0.36 *
    // 0.618 = 0.58 and the height 1.6 + 0.75 * 0.57 = 2.03.
    for (let i = 0; i < 16; i++) {
      const angle = i * 2.4 + seed;
      const r = 0.36 + 0.36 * ((i * 0.618) % 1);
      const y = 1.6 + 0.75 * ((i * 0.37 + 0.2) % 1);
      ball(
        model,
        plaster('#ffffff', 0.3),
        [x + Math.cos(angle) * r, y, z + Math.sin(angle) * r],
        0.036,
        0.09,
        { tint: lemon },
      );
    }
  }
  // Position x and z, radius, height and planting. The last is a plain string: anything other than
  // 'blades' or 'flowers' grows herbs.
  const pots: [number, number, number, number, string][] = [
    [-3.55, -1.3, 0.17, 0.28, 'herbs'],
    [-3.6, -1.85, 0.2, 0.36, 'blades'],
    [-3.3, -1.6, 0.13, 0.2, 'herbs'],
    [3.55, -1.1, 0.21, 0.38, 'blades'],
    [3.45, -0.55, 0.15, 0.24, 'herbs'],
    [3.62, -0.1, 0.18, 0.3, 'flowers'],
    [-3.55, 2.2, 0.22, 0.4, 'flowers'],
    [-3.2, 2.55, 0.14, 0.22, 'herbs'],
    [1.5, -4.25, 0.17, 0.3, 'flowers'],
  ];
  // The index picks the glaze and the blossom colour and seeds the plants, so inserting a pot in
  // the middle of the list changes the look of those after it. Append new ones to keep the rest as
  // they are.
  pots.forEach(([x, z, r, h, kind], i) => {
    pot(model, i % 3 === 1 ? plaster('#3d7f86', 0.8) : clay, [x, 0, z], r, h);
    const top: Point = [x, h + r * 0.55, z];
    if (kind === 'blades')
      blades(model, [x, h * 0.9, z], 22, r * 3.2, 0.05, ['#7d9a5b', '#5d8046', '#93ad68'], i + 3);
    else {
      const leaves =
        kind === 'flowers'
          ? { ...BOUGAINVILLEA, length: 0.06, blossom: i % 2 ? '#e2552f' : '#f4ead8', blossomFraction: 0.4 }
          : HERBS;
      crown(model, top, [r * 1.25, r * 1.1, r * 1.25], 130, leaves, i + 20);
    }
  });

  // Bougainvillea over the arcade's corner and along the right wall.
  creeper(
    model,
    bark,
    [
      [3.85, 0, -4.2],
      [3.82, 1.5, -4.3],
      [3.7, 3, -4.35],
      [2.6, 3.75, -4.4],
      [1.3, 3.9, -4.4],
      [0.2, 3.65, -4.42],
    ],
    1900,
    0.42,
    [0, 0, 1],
    BOUGAINVILLEA,
    3,
  );
  // In the four creeper calls the path starts on the ground and stays close to its wall, and the
  // unit vector points from that wall into the courtyard. A path moved to another wall needs a new
  // vector too.
  creeper(
    model,
    bark,
    [
      [3.88, 0, -4],
      [3.9, 1.8, -3.8],
      [3.9, 3.3, -3],
      [3.9, 3.8, -1.8],
      [3.9, 3.6, -0.6],
    ],
    1300,
    0.42,
    [-1, 0, 0],
    BOUGAINVILLEA,
    4,
  );

  // White jasmine over the gate and around the window.
  const jasmine = {
    palette: ['#5f8a45', '#4b7438', '#79a058'],
    length: 0.125,
    aspect: 0.6,
    blossom: '#f6f1e4',
    blossomFraction: 0.28,
  };
  // Climbs from the right of the gate and passes over x = 0 at 3.25, above the 2.8 high arch, so
  // the opening stays clear.
  creeper(
    model,
    bark,
    [
      [1.5, 0, 4.4],
      [1.35, 1.5, 4.44],
      [1.1, 2.6, 4.44],
      [0, 3.25, 4.44],
      [-1.1, 2.75, 4.44],
      [-1.7, 2, 4.44],
    ],
    1500,
    0.34,
    [0, 0, -1],
    jasmine,
    6,
  );
  creeper(
    model,
    bark,
    [
      [-3.92, 0, 1.15],
      [-3.94, 1.6, 1.2],
      [-3.94, 2.9, 0.9],
      [-3.94, 3.2, 0],
      [-3.94, 3.1, -1.2],
    ],
    1100,
    0.32,
    [1, 0, 0],
    jasmine,
    7,
  );

  // A bench with cushions, and lanterns.
  model.group([-3.45, 0, 0.1], Math.PI / 2, () => {
    for (const x of [-0.85, 0.85]) model.box(stone, [x, 0, 0], [0.16, 0.4, 0.4], { wear: 0.2 });
    model.box(oak, [0, 0.4, 0], [2, 0.06, 0.46], { wear: 0.5 }, 'lrfbtu');
    for (const [x, hex] of [
      [-0.65, '#e8dcc4'],
      [0.62, '#c8553d'],
    ] as const) {
      // The seat's top is at 0.46. A cushion's surface starts 0.012 above the given height, here
      // at 0.467, so its edges rest just clear of the wood.
      cushion(model, hex, [x, 0.455, 0], 0.5, 0.4, 0.09);
    }
  });
  // The lanterns hang on the piers at x = 1.2 on either side, above the plinths. Their parts stack
  // without gaps: base from 2.2, glowing body from 2.22, cap from 2.46 and bracket from 2.5.
  for (const [x, z] of [
    [-1.2, back + 0.02],
    [1.2, back + 0.02],
  ] as const) {
    model.box(iron, [x, 2.5, z + 0.1], [0.03, 0.03, 0.2]);
    model.box(iron, [x, 2.46, z + 0.2], [0.16, 0.03, 0.16], {}, 'lrfbtu');
    model.box(plaster('#ffffff', 0.2), [x, 2.22, z + 0.2], [0.11, 0.24, 0.11], {
      emissive: [1.9, 1.25, 0.6],
    });
    model.box(iron, [x, 2.2, z + 0.2], [0.14, 0.02, 0.14], {}, 'lrfbtu');
  }
}

/**
 * The walk circles the fountain at a height of 1.6, staying outside its 1.16 radius. In each
 * trailer, `path` and `targets` hold the same number of points, one aim for each camera position,
 * so add or remove them in pairs.
 */
export const courtyard: Scene = {
  name: 'courtyard',
  title: 'Lemon Courtyard',
  mapID: '5b0d6a52-6a0f-4a5e-9a35-0c5f5a1e7d01',
  exposure: 0.5,
  lighting: {
    rays: 96,
    sky: {
      top: scale(colour('#3f86da'), 2.2),
      horizon: scale(colour('#c4def2'), 2),
      ground: colour('#a98f70'),
      cloud: [2.6, 2.5, 2.4],
      clouds: 0.35,
      sun: [-0.52, 0.74, 0.43],
      sunlight: [4.4, 3.7, 2.8],
    },
    lamps: [],
  },
  build,
  start: { position: [0.9, 1.6, 3.7], target: [-0.1, 1.2, -1] },
  walk: [
    [0.9, 1.6, 3.7],
    [1.8, 1.6, 2],
    [2.1, 1.6, 0],
    [1.6, 1.6, -2],
    [0, 1.6, -3.4],
    [-1.8, 1.6, -2.6],
    [-2.2, 1.6, -0.4],
    [-1.9, 1.6, 1.8],
  ],
  anchors: [
    { position: [0.9, 1.6, 3.6], target: [0, 1.1, -1] },
    { position: [-2.4, 1.6, 2.6], target: [1.6, 1.3, -2.4] },
    { position: [2.2, 1.6, -3], target: [-2.4, 1, 1.2] },
  ],
  trailers: {
    'courtyard-morning': {
      path: [
        [1.5, 1.75, 4.1],
        [1.7, 1.6, 2.4],
        [1.9, 1.45, 0.6],
        [1.5, 1.5, -1.4],
        [0.4, 1.6, -2.9],
      ],
      targets: [
        [-0.2, 1.3, -2],
        [-0.5, 1.3, -3],
        [-0.6, 1.4, -4],
        [-0.4, 1.4, -5],
        [0, 1.3, -7],
      ],
    },
    'courtyard-fountain': {
      path: [
        [-2.5, 1.35, 2.5],
        [-1.4, 1.4, 3.2],
        [0, 1.45, 3.5],
        [1.4, 1.5, 3.2],
        [2.5, 1.55, 2.5],
      ],
      targets: [
        [0.5, 1.15, -1.2],
        [0.3, 1.15, -1],
        [0, 1.15, -0.8],
        [-0.3, 1.2, -1],
        [-0.5, 1.25, -1.2],
      ],
    },
    'courtyard-arches': {
      path: [
        [0.35, 1.55, -6.2],
        [0.3, 1.55, -5.3],
        [0.2, 1.5, -4.3],
        [0.1, 1.45, -3.3],
        [0, 1.45, -2.5],
      ],
      targets: [
        [0.1, 1.2, -1],
        [0, 1.15, 0],
        [-0.1, 1.2, 1],
        [0, 1.3, 2.4],
        [0, 1.4, 4.4],
      ],
    },
    'courtyard-vines': {
      path: [
        [-2.2, 0.9, 3.3],
        [-1.5, 1, 2.5],
        [-0.6, 1.2, 1.9],
        [0.8, 1.5, 1.5],
        [1.9, 1.7, 0.6],
      ],
      targets: [
        [1.2, 1.6, -3],
        [1.8, 1.8, -3.4],
        [2.4, 2, -3.6],
        [3, 2.2, -3.6],
        [3.3, 2.3, -3.6],
      ],
    },
  },
};
