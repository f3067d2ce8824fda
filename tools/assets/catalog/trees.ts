/*
 * Builds birches, oaks, a cherry and conifers and lists them as model specs that share one loop
 * time and view. Most broadleaf trees are a trunk plus a `crown`, which takes a list of clumps,
 * runs a branch to each and asks a callback for the leaves there; `leafy` makes that callback from
 * tones and leaf size. Conifers stack `tier` skirts instead. Trunks and branches stand still while
 * foliage sits in swaying joints, and a clump's place in its list seeds its leaves, so reordering
 * a list changes how the tree looks.
 */
import { hash } from '../../places/build/noise';
import { along, cos, discPoint, sin, spherePoint, times, type V2, type V3 } from '../kit/math';
import { type Item, joint, ORIGIN, sway } from '../kit/motion';
import { blend, C } from '../kit/palette';
import { join, type Shape } from '../kit/Shape';
import { drum, lathe, leaf, sheet, torus } from '../kit/solids';
import type { ModelSpec, ModelSpecs } from './ModelSpec';
import { acorn, bough, foliage, mound, type Tones } from './plants';

/** The centre and radius of a mass of foliage. */
type Clump = readonly [x: number, y: number, z: number, radius: number];

const BARK = '#8a5630';

/** A trunk whose foot spreads into roots. */
const trunk = (radius: number, height: number, paint: string) =>
  sheet(15, 6, (u, v) => {
    // Five root ridges, with three of the 15 columns to each. At the ground the width runs from
    // 1.25 to 2.15 times `radius`; the fourth power makes the ridges fade quickly, and the top is
    // 0.7 times `radius`.
    const width = radius * (1 - 0.3 * v + (1 - v) ** 4 * (0.7 + 0.45 * cos(u * 1800)));
    // The exponent crowds the rows near the ground, where the roots need the detail.
    return [width * sin(u * 360), height * v ** 1.6, width * cos(u * 360)];
  }).paint((_, __, uv) => blend(paint, C.brown, 0.3 - 0.3 * cos(uv.x * 1800)), 'matt');

/** Branches from the trunk to each clump, and the clumps in two groups that sway against each other. */
function crown(
  clumps: Clump[],
  fork: (y: number) => number,
  thickness: number,
  bark: string,
  leaves: (clump: Clump, index: number) => Shape,
): Item {
  // `fork` gives the height at which a clump's branch leaves the trunk. The middle point lies
  // below the straight line, so a branch goes outwards first and then climbs; it ends at the
  // clump's centre, inside the leaves.
  const branches = clumps.map(([x, y, z]) =>
    bough(
      [
        [0, fork(y), 0],
        [x * 0.6, (fork(y) * 1.1 + y) / 2.1, z * 0.6],
        [x, y, z],
      ],
      thickness,
      thickness * 0.45,
      bark,
    ),
  );
  // The leaves are made before the filter so that each clump keeps its index in the full list,
  // which is its seed. Even and odd clumps then sway 0.3 out of phase.
  const groups = [0, 1].map((group) =>
    joint(
      ORIGIN,
      sway(0.7, group * 0.3),
      clumps.map(leaves).filter((_, i) => i % 2 === group),
    ),
  );
  return [branches, groups];
}

const leafy =
  (tones: Tones, leafSize: number, tall?: number) =>
  ([x, y, z, radius]: Clump, index: number) =>
    foliage([x, y, z], radius, tones, leafSize, index, tall);

/** A white trunk with dark marks, for a tree of the given height. */
function birchTrunk(height: number): Shape {
  const radius = (y: number) => height * 0.034 * (1 - (0.5 * y) / height);
  // Eleven partial bands, each 130 degrees wide and 4% outside the trunk's radius so that they
  // stand clear of the bark. Steps of 137 degrees scatter them round the trunk.
  const marks = times(11, (i) => {
    const y = height * (0.04 + i * 0.05);
    return lathe(
      [
        [radius(y) * 1.04, y],
        [radius(y) * 1.04, y + height * (0.008 + 0.008 * hash(i))],
      ],
      4,
      130,
    ).turnY(i * 137 - 60);
  });
  return join(
    lathe(
      [[radius(0) * 1.5, 0], ...along(3, (t): V2 => [radius(t * height * 0.8), 0.1 + t * height * 0.8])],
      12,
    ).paint(C.white, 'matt'),
    join(marks).paint(C.ink, 'matt'),
  );
}

/**
 * Each branch leaves the trunk 0.22 of the height below its clump: in a tree of height 3, a clump
 * at 2.6 forks at 1.94, still under the trunk's top at 2.5.
 */
const birch = (height: number, tones: Tones, clumps: Clump[]): Item => [
  birchTrunk(height),
  crown(clumps, (y) => y - height * 0.22, height * 0.014, C.white, leafy(tones, height * 0.056, 1.15)),
];

/** Three trunks that lean apart from one root. */
function birchCluster(): Item {
  const leaves = leafy(['#3f9638', '#b9e34f'], 0.24, 1.2);
  const stems = [
    { height: 4, lean: 0, x: 0, z: -0.2 },
    { height: 3.3, lean: 21, x: -0.22, z: 0.1 },
    { height: 3.1, lean: -24, x: 0.22, z: 0.15 },
  ];
  return [
    mound(0.75, C.green),
    stems.map(({ height, lean, x, z }, index) => {
      // Leaning comes before moving, so each stem tilts about its own foot. Trunk and leaves both
      // go through here, which keeps them in line.
      const place = (shape: Shape) => shape.turnZ(lean).at(x, 0.07, z);
      const clumps: Clump[] = [
        [0, 0.87, 0, 0.14],
        [-0.09, 0.72, 0.05, 0.11],
        [0.1, 0.74, -0.04, 0.11],
      ];
      // The clumps are fractions of the stem's height. `index * 3 + i` gives the nine clumps
      // different seeds.
      const top = clumps.map(([cx, cy, cz, radius], i) =>
        leaves([cx * height, cy * height, cz * height, radius * height], index * 3 + i),
      );
      return [place(birchTrunk(height)), joint(ORIGIN, sway(0.7, index * 0.3), place(join(top)))];
    }),
  ];
}

/** A young birch with a few large leaves, tied to a stake. */
function birchSapling(): Item {
  const blade = leaf(0.5, 0.34, 30, 6, 0.4).paint((_, __, uv) => blend('#4fae3a', '#dbf56e', uv.y), 'leaf');
  const twig = join(
    bough(
      [
        [0, 0, 0],
        [0, 0.3, 0],
      ],
      0.024,
      0.014,
      C.white,
    ),
    [-58, 0, 58].map((turn) =>
      blade
        .scale(turn ? 0.75 : 1)
        .turnZ(turn)
        .at(0, turn ? 0.2 : 0.28),
    ),
  );
  const twigs = [58, -54, 44, -40].map((turn, i) =>
    twig
      .turnZ(turn)
      .turnY(i < 2 ? 30 : -35)
      .at(0, 0.9 + i * 0.17),
  );
  // The tie is an oval from about x = -0.07 to 0.29, wide enough to go round both the trunk at 0
  // and the stake at 0.24.
  return [
    mound(0.45, BARK),
    birchTrunk(1.9),
    drum(0.035, 0.8, 8).at(0.24, 0).paint(C.tan, 'matt'),
    torus(0.11, 0.022, 14, 6).scale(1.6, 1, 0.8).at(0.11, 0.6).paint(C.red, 'matt'),
    joint([0, 0.9, 0], sway(2), twigs, twig.at(0, 1.55)),
  ];
}

const oak = (radius: number, height: number, tones: Tones, leafSize: number, clumps: Clump[]): Item => [
  trunk(radius, height, BARK),
  crown(clumps, () => height * 0.8, radius * 0.55, BARK, leafy(tones, leafSize)),
];

function cherry(): Item {
  const bark = '#6b4034';
  const clumps: Clump[] = [
    [0, 2.45, -0.1, 0.62],
    [-0.8, 2.1, 0.2, 0.55],
    [0.85, 2.15, 0.15, 0.56],
    [-1.3, 1.6, -0.1, 0.38],
    [1.4, 1.68, 0, 0.36],
    [0.1, 2.05, 0.75, 0.46],
    [0, 1.95, -0.85, 0.52],
  ];
  const flower = lathe(
    [
      [0.11, 0.03],
      [0, 0],
    ],
    10,
  )
    .warp(({ x, y, z }) => {
      // Pinches the round rim into five petals: the factor is 1 at a petal's tip and 0.56 between
      // two. The ten sides of the cone give each petal one tip and one notch.
      const radialScale = 0.78 + 0.22 * Math.cos(Math.atan2(x, z) * 5);
      return [x * radialScale, y, z * radialScale];
    })
    .paint(({ y }) => (y > 0.01 ? '#fff0f4' : '#ff5c95'), 'leaf');
  const blossoms = (clump: Clump, index: number) => {
    const [x, y, z, radius] = clump;
    // Each flower is raised to just outside the clump and then aimed, which swings it out to that
    // direction. Only 14 of the 18 directions are used, so part of the clump has no flowers.
    const flowers = times(14, (i) => flower.at(0, radius * 1.03).aim(spherePoint(i, 18)));
    return join(
      leafy(['#ec5f9c', '#ffd0e0'], 0.19, 0.8)(clump, index),
      join(flowers).scale(1, 0.82, 1).at(x, y, z),
    );
  };
  return [
    trunk(0.19, 1.15, bark),
    crown(clumps, () => 0.95, 0.11, bark, blossoms),
    times(12, (i) => flower.scale(0.8).at(...discPoint(i + 1, 13, 1.1, 0.005))),
  ];
}

/** A skirt of branches with a pointed hem. */
function tier(radius: number, height: number, points: number, from = 0): Shape {
  return sheet(points * 4, 4, (u, v) => {
    const tip = Math.abs(cos(u * points * 180));
    // The first two rows, v = 0 and v = 0.25, both give 0: the first is the narrow inner edge
    // under the skirt and the second is the hem. From there the skirt closes to a point at v = 1.
    const up = Math.max(0, (v - 0.25) / 0.75);
    const hem = (1 - up) ** 2;
    const level = from + (1 - from) * up;
    const width =
      v === 0 ? radius * 0.3 * (1 - from) : radius * (1 - level) ** 1.15 * (1 + 0.12 * (tip - 0.5) * hem);
    // At the hem the points hang 0.068 of the height below the level and the gaps rise 0.102 above
    // it; `hem` fades this out towards the top.
    return [
      width * sin(u * 360),
      height * (level + (v === 0 ? 0.12 : 0.17 * (0.6 - tip) * hem)),
      width * cos(u * 360),
    ];
  });
}

function conifer(
  tiers: number,
  radius: number,
  height: number,
  foot: number,
  [dark, light]: Tones,
  isSnowy = false,
): Item {
  // Each skirt is 1.9 steps tall and the last starts at `tiers - 1` steps, so the top is at tiers
  // + 0.9 steps, exactly `height`. With 5 tiers from 0.45 to 2.6 a step is 0.364.
  const step = (height - foot) / (tiers + 0.9);
  const skirts = times(tiers, (i) => {
    const width = radius * (1 - (i / tiers) * 0.82);
    const points = Math.max(6, 11 - i);
    // Row 0 is the underside and gets the dark tone; above it the colour runs from light at the
    // hem to dark.
    const needles = tier(width, step * 1.9, points).paint(
      (_, __, uv) => blend(light, dark, uv.y === 0 ? 1 : (uv.y - 0.25) * 2.2),
      'matt',
    );
    // The snow skirt is wider and slightly raised so that it covers the needles, and starting at
    // 0.2 leaves their hem showing below it.
    const snow = isSnowy
      ? [
          tier(width * 1.1, step * 1.9, points, 0.2)
            .at(0, step * 0.12)
            .paint(C.snow, 'matt'),
        ]
      : [];
    return join(needles, snow)
      .turnY(i * 25)
      .at(0, foot + i * step);
  });
  return [
    trunk(height * 0.045, foot + step, BARK),
    isSnowy ? mound(radius * 0.7, C.snow) : [],
    joint(ORIGIN, sway(1.1), skirts),
  ];
}

const ACORNS: V3[] = [
  [-0.62, 1.1, 0.5],
  [0.6, 1.2, 0.55],
  [0.05, 1.7, 0.68],
  [0.3, 1.1, -0.75],
];

const tree = (size: number, build: () => Item): ModelSpec => ({
  size,
  seconds: 6,
  build,
  view: { elevation: 8 },
});

export const trees: ModelSpecs = {
  'Birch Large': tree(3.8, birchCluster),
  'Birch Medium': tree(2.8, () =>
    birch(
      3,
      ['#e08a1a', '#ffe04d'],
      [
        [0, 2.6, 0, 0.44],
        [0.42, 2.15, 0.12, 0.42],
        [-0.42, 2.05, 0.15, 0.44],
        [0, 2, -0.45, 0.4],
        [0.62, 1.5, 0, 0.3],
        [-0.6, 1.38, -0.1, 0.27],
      ],
    ),
  ),
  'Birch Small': tree(1.6, birchSapling),
  'Cherry Realistic': tree(3.2, cherry),
  'Oak Small': tree(2, () => [
    oak(0.17, 1.05, ['#2c8a3a', '#93d445'], 0.19, [
      [0, 1.8, 0, 0.62],
      [-0.52, 1.35, 0.12, 0.45],
      [0.52, 1.38, 0.1, 0.46],
      [0, 1.35, -0.5, 0.42],
    ]),
    ACORNS.map((position, i) =>
      acorn()
        .scale(1.25)
        .turnZ(i % 2 ? 14 : -14)
        .at(...position),
    ),
  ]),
  'Oak Large': tree(4, () =>
    oak(0.36, 1.5, ['#1b6b38', '#74bf3f'], 0.26, [
      [0, 3.05, 0, 0.9],
      [-1, 2.6, 0.1, 0.78],
      [1.05, 2.65, -0.1, 0.8],
      [-1.55, 1.95, 0.1, 0.58],
      [1.6, 2, 0.2, 0.56],
      [0.35, 2.25, 0.95, 0.66],
      [-0.65, 2.05, 0.9, 0.52],
      [0, 2.2, -1.05, 0.8],
    ]),
  ),
  'Conifer Green': tree(2.4, () => conifer(5, 1, 2.6, 0.45, ['#14603f', '#4fbf5a'])),
  'Conifer Snow': tree(2.6, () => conifer(4, 1.05, 2.6, 0.5, ['#12503f', '#26936b'], true)),
  'Conifer Tall': tree(4, () => conifer(8, 0.85, 4, 0.85, ['#0f5450', '#3aab8a'])),
};
