/*
 * Builds grasses, flowers, leaves, rocks and a lantern for two tables, one for the open ground and
 * one for a garden. Flower heads are made around the origin, put on stems, and passed with the
 * grass to a helper that gives every part its own sway. Mounds and rocks stay outside that helper
 * and keep still. Both tables have an entry named Spring Grass with a different model, so merging
 * them by name would lose one.
 */
import { createRandom } from '../../places/build/noise';
import { cycle, discPoint, times, type V3 } from '../kit/math';
import { type Item, joint, ORIGIN, sway, wave } from '../kit/motion';
import { rectangle } from '../kit/outlines';
import { blend, C } from '../kit/palette';
import { flat } from '../kit/relief';
import { join, type Shape } from '../kit/Shape';
import { ball, box, egg, lathe, tube } from '../kit/solids';
import type { ModelSpec, ModelSpecs } from './ModelSpec';
import {
  AUTUMN,
  acorn,
  boulder,
  FALL_PAINTS,
  mapleLeaf,
  mound,
  onStem,
  petals,
  SPRING,
  type Tones,
  tuft,
} from './plants';

const TURF = '#3f9a3f';
const SOIL = '#7d5028';

/** Each part sways by itself. */
const inWind = (...parts: Shape[]) => parts.map((part, i) => joint(ORIGIN, sway(4, i * 0.17), part));

/**
 * Built with petals of length 1 and then scaled, so width is a share of the petal's length. Fewer,
 * wider petals, such as 5 at 0.8, give a rounder flower from the same code.
 */
const daisy = (size: number, tones: Tones = [C.cream, C.white], count = 9, width = 0.42) =>
  join(petals(count, 1, width, tones), egg(0.28, 0.2, 0.28, 8).at(0, 0.1).paint(C.yellow, 'leaf')).scale(
    size,
  );

/**
 * The trumpet turns from yellow to orange with height. The blend reaches 1 at about 0.167, a
 * little below its rim at 0.2.
 */
const daffodil = () =>
  join(
    petals(6, 0.3, 0.2, ['#ffd21f', '#fff07a'], 12, 20),
    lathe(
      [
        [0.03, 0],
        [0.075, 0.04],
        [0.085, 0.15],
        [0.12, 0.2],
      ],
      12,
    ).paint(({ y }) => blend(C.yellow, '#ff7a14', y * 6), 'leaf'),
  );

/**
 * The centre is painted after it is raised, so the blend counts from the flower's base: its top at
 * 0.15 gets 0.9, almost full orange.
 */
const coneflower = () =>
  join(
    petals(12, 0.33, 0.11, ['#d1308a', '#ff9ad1'], 2, 60),
    egg(0.105, 0.11, 0.105, 10)
      .at(0, 0.04)
      .paint(({ y }) => blend('#6b2a12', C.orange, y * 6), 'leaf'),
  );

/**
 * Takes no size, so callers scale the head before they put it on a stem. Scaling afterwards would
 * thin the stem too.
 */
const poppy = () =>
  join(
    petals(5, 0.22, 0.27, [C.wine, C.red], 28, 15),
    egg(0.06, 0.05, 0.06, 8).at(0, 0.04).paint(C.ink, 'leaf'),
  );

/** Three flowers of different heights. */
const bunch = (head: Shape, up: number) =>
  (
    [
      [0.02, 1.15, -0.05],
      [-0.4, 0.82, 0.08],
      [0.42, 0.72, 0.14],
    ] as const
  ).map((top) => onStem(head, top, [top[0] * 1.1 + 0.2, up, 1]));

/**
 * The direction reuses the x and z of the top, so a stalk leans away from the middle of the clump,
 * and one right above the middle stands straight. The small shift back equals the stem's thickness
 * of 0.012.
 */
const seedHead = (paint: string, top: V3, thickness: number) =>
  onStem(
    tube(
      [
        [0, 0, 0],
        [0, 0.26, 0],
      ],
      thickness,
    )
      .paint(paint, 'leaf')
      .at(0, 0, -0.012),
    top,
    [top[0] * 0.8, 1, top[2]],
    blend(paint, C.lime, 0.4),
    0.012,
  );

/** Leaves heaped on a disc. */
function litter(count: number, radius: number, height: number, size: number): Shape {
  // The number of leaves is also the seed, so a heap is the same on each build, but a changed
  // count rearranges the leaves as well.
  const random = createRandom(count);
  return join(
    times(count, (i) => {
      // Only x and z are taken, as the height is worked out below. It falls with the index: with
      // 26 leaves, size 0.27 and height 0.26, leaf 0 lies at 0.368 and leaf 25 at 0.118.
      const [x, , z] = discPoint(i, count, radius);
      // The order matters: the leaf is spun while it still stands upright, then laid flat, and
      // only then tilted. Each leaf draws its random values in a fixed sequence, so an extra draw
      // here would change all leaves after it.
      const tilted = mapleLeaf(cycle(FALL_PAINTS, i)).scale(size).turnZ(random.between(0, 360)).turnX(-90);
      // The aim leans outwards in proportion to the distance from the middle, which rounds the
      // heap. The jitter in z runs from -0.1 to 0.3, so on the whole leaves tip towards the front.
      return tilted
        .aim([
          (x / radius) * 0.5 + random.between(-0.15, 0.15),
          1,
          (z / radius) * 0.5 + random.between(-0.1, 0.3),
        ])
        .at(x, size * 0.4 + height * (1 - i / count), z);
    }),
  );
}

/**
 * Coat for a boulder, passed as its optional last argument.
 */
const MOSS = { paint: '#6fb53c', thickness: 0.02 };

/**
 * Takes a function rather than a finished model, so listing an entry builds nothing. All entries
 * share a cycle of 4 seconds, even those without a moving part.
 */
const plant = (size: number, build: () => Item, elevation = 16): ModelSpec => ({
  size,
  seconds: 4,
  build,
  view: { elevation },
});

/**
 * The number after a boulder's three dimensions is its seed, and 1 to 12 are each used once, so
 * copy a rock with a new number to get a new form. The tufts beside the rocks are placed directly
 * and do not sway. In Fall Grass Leaves the step of 51.4 degrees is a seventh of a circle, which
 * spreads seven leaves evenly around the mound. In Fall Leaves only the single red leaf moves, as
 * it has its own joint above the heap.
 */
export const ground: ModelSpecs = {
  'Spring Grass': plant(0.6, () => [
    mound(0.5, TURF),
    inWind(
      tuft(46, 0.38, 0.95, SPRING),
      join(
        onStem(daisy(0.14), [-0.28, 0.5, 0.5], [0, 0.6, 1], C.green, 0.012),
        onStem(daisy(0.12), [0.4, 0.38, 0.5], [0.3, 0.6, 1], C.green, 0.012),
      ),
    ),
  ]),
  'Spring Daffodil': plant(
    0.55,
    () => [
      mound(0.32, TURF),
      inWind(tuft(14, 0.16, 0.8, [C.pine, '#62bf5a'], 0.09), ...bunch(daffodil(), 0.2)),
    ],
    8,
  ),
  'Spring Echinacea': plant(0.65, () => [
    mound(0.32, TURF),
    inWind(tuft(14, 0.18, 0.7, SPRING, 0.15), ...bunch(coneflower(), 1.5)),
  ]),
  'Fall Grass': plant(0.7, () => [
    mound(0.45, SOIL),
    inWind(
      tuft(44, 0.32, 0.95, AUTUMN, 0.08),
      join(times(6, (i) => seedHead('#f9e2a8', discPoint(i, 6, 0.5, 0.95 - i * 0.04), 0.042))),
    ),
  ]),
  'Fall Grass Leaves': plant(
    0.75,
    () => [
      mound(0.6, SOIL),
      times(7, (i) =>
        mapleLeaf(cycle(FALL_PAINTS, i))
          .scale(0.25)
          .turnZ(i * 70)
          .turnX(-48)
          .at(0, 0.2, 0.56)
          .turnY(i * 51.4 + 10),
      ),
      inWind(tuft(32, 0.26, 0.95, ['#6f7a22', '#e0cf55'], 0.1)),
    ],
    22,
  ),
  'Fall Leaves': plant(
    0.85,
    () => [
      litter(26, 0.7, 0.26, 0.27),
      acorn().turnZ(50).at(0.35, 0.3, 0.62),
      joint(
        [0, 0.5, 0],
        (t) => ({ move: [0, 0.05 * wave(t, 2), 0], turn: [0, 25 * wave(t), 10 * wave(t, 2, 0.2)] }),
        mapleLeaf(C.red).scale(0.33).turnZ(-20).turnX(-25).at(0, 0.72),
      ),
    ],
    32,
  ),
  'Rocks Small': plant(
    0.45,
    () => [
      boulder(0.5, 0.4, 0.45, 1),
      boulder(0.36, 0.28, 0.34, 2).at(0.72, 0, 0.2),
      boulder(0.3, 0.22, 0.28, 3).at(-0.45, 0, 0.62),
      boulder(0.2, 0.16, 0.2, 4).at(0.25, 0, 0.78),
      boulder(0.24, 0.2, 0.22, 5).at(-0.72, 0, -0.1),
    ],
    30,
  ),
  'Rocks Medium': plant(
    0.9,
    () => [
      boulder(0.8, 0.72, 0.7, 6),
      boulder(0.45, 0.38, 0.42, 7).at(0.72, 0, 0.42),
      boulder(0.22, 0.18, 0.2, 8).at(-0.2, 0, 0.78),
      tuft(10, 0.1, 0.45, SPRING, 0.07).at(-0.62, 0, 0.45),
    ],
    20,
  ),
  'Rocks Large': plant(1.7, () => [
    boulder(0.75, 1.25, 0.7, 9),
    boulder(0.62, 0.66, 0.56, 10, MOSS).at(0.72, 0, 0.22),
    boulder(0.46, 0.42, 0.44, 11).at(-0.62, 0, 0.36),
    boulder(0.24, 0.2, 0.22, 12).at(0.05, 0, 0.72),
    tuft(9, 0.08, 0.38, SPRING, 0.06).at(0.45, 0, 0.74),
  ]),
};

/**
 * Each further row is shorter, with lengths 1, 0.82 and 0.64 for three rows. A row is turned by 26
 * degrees, about half of the 51.4 between seven petals, so its petals cover the gaps of the row
 * before.
 */
const blossom = (size: number, tones: Tones, rows: number) =>
  join(
    times(rows, (row) => petals(7, 1 - row * 0.18, 0.62, tones, 12 + row * 24, 25).turnY(row * 26)),
    egg(0.2, 0.16, 0.2, 8).at(0, 0.12).paint(C.yellow, 'leaf'),
  ).scale(size);

/**
 * Every argument sways on its own. Join flowers into one shape first if they should move together,
 * as Small Blossom does with its eight daisies.
 */
const flowerBed = (...flowers: Shape[]) => [
  mound(0.3, TURF),
  inWind(tuft(7, 0.08, 0.55, SPRING, 0.24), ...flowers),
];

function lantern() {
  // One side, with a corner post at one end only, since the ring of four fills the other corners.
  // The bars are centred at 0.28, in front of the glowing pane at 0.27, so they stay visible.
  const pane = join(
    flat(rectangle(0, 0.78, 0.56, 0.8, 0.01))
      .at(0, 0, 0.27)
      .paint(({ y }) => blend('#ffe68a', C.orange, y - 0.4), 'glow'),
    join(
      box(0.07, 0.85, 0.07).at(0.29, 0.78, 0.29),
      box(0.56, 0.03, 0.03).at(0, 0.95, 0.28),
      box(0.03, 0.8, 0.03).at(0, 0.78, 0.28),
    ).paint(C.red),
  );
  // Four segments turn the round profile into a pyramid. The turn by 45 degrees sets its flat
  // sides parallel to the panes. The corner radius of 0.68 then leaves the eaves about 0.48 from
  // the middle, well past the posts.
  const roof = lathe(
    [
      [0, 1.17],
      [0.66, 1.17],
      [0.68, 1.25],
      [0.34, 1.36],
      [0.08, 1.58],
      [0, 1.58],
    ],
    4,
  )
    .turnY(45)
    .faceted();
  return [
    pane.ring(4),
    join(roof, box(0.76, 0.12, 0.76).at(0, 0.32), box(0.14, 0.3, 0.14).at(0.27, 0.15, 0.27).ring(4)).paint(
      C.slate,
    ),
    ball(0.1).at(0, 1.64).paint(C.gold, 'metal'),
  ];
}

/**
 * In Small Blossom the tops drop by 0.05 per flower, from 0.85 to 0.5. The lantern is passed as it
 * stands, because it needs no arguments.
 */
export const garden: ModelSpecs = {
  'Large Blossom': plant(0.9, () =>
    flowerBed(onStem(blossom(0.5, ['#e02a72', C.blush], 3), [0, 1, 0], [0.2, 0.8, 1], C.green, 0.03)),
  ),
  'Medium Blossom': plant(0.6, () => flowerBed(...bunch(blossom(0.26, [C.red, '#ffb03a'], 2), 0.8))),
  'Small Blossom': plant(0.35, () =>
    flowerBed(
      join(
        times(8, (i) =>
          onStem(
            daisy(0.15, [C.white, '#5c9dff'], 5, 0.8),
            discPoint(i, 8, 0.46, 0.85 - i * 0.05),
            [0.2, 0.9, 1],
            C.green,
            0.012,
          ),
        ),
      ),
    ),
  ),
  'Simple Grass': plant(0.4, () => [mound(0.24, TURF), inWind(tuft(13, 0.14, 0.9, SPRING, 0.15))]),
  'Spring Grass': plant(0.55, () => [
    mound(0.5, TURF),
    inWind(
      tuft(36, 0.4, 0.6, ['#3aa655', '#c6f06a']),
      join(
        times(5, (i) =>
          onStem(
            daisy(0.12, [C.orange, C.yellow], 5, 0.9),
            discPoint(i, 5, 0.5, 0.62),
            [0.2, 1, 0.8],
            C.green,
            0.012,
          ),
        ),
      ),
    ),
  ]),
  'Summer Grass': plant(0.8, () => [
    mound(0.42, TURF),
    inWind(
      tuft(44, 0.3, 1.25, [C.pine, '#62bf5a'], 0.09),
      onStem(poppy().scale(0.7), [-0.3, 0.85, 0.35], [-0.1, 0.6, 1], C.green, 0.012),
      onStem(poppy().scale(0.6), [0.34, 0.55, 0.48], [0.4, 0.6, 1], C.green, 0.012),
    ),
  ]),
  Lantern: plant(0.6, lantern, 10),
};
