import { Vector3 } from 'three';
import { ConvexGeometry } from 'three/addons/geometries/ConvexGeometry.js';
import { createRandom, hash } from '../../places/build/noise';
import { discPoint, spherePoint, times, type V3 } from '../kit/math';
import { mirrored, path } from '../kit/outlines';
import { blend, C, type Paint } from '../kit/palette';
import { flat } from '../kit/relief';
import { join, Shape } from '../kit/Shape';
import { curve, egg, lathe, leaf, taper, tube } from '../kit/solids';

export type Tones = readonly [dark: Paint, light: Paint];

export const SPRING: Tones = ['#2f8f3c', '#a8e04a'];
export const AUTUMN: Tones = ['#a8641f', '#f7d268'];
export const FALL_PAINTS = [C.red, C.orange, C.yellow, '#d9531e'];

/** A low mound that a plant grows from. */
export const mound = (radius: number, paint: Paint) =>
  lathe(
    [
      [radius, 0],
      [radius * 0.92, radius * 0.1],
      [radius * 0.6, radius * 0.19],
      [0, radius * 0.23],
    ],
    18,
  ).paint(paint, 'matt');

/** Blades that fan out from a disc, the outer ones shorter and more bent. */
export function tuft(
  count: number,
  radius: number,
  height: number,
  [dark, light]: Tones,
  width = 0.11,
): Shape {
  const random = createRandom(count);
  return join(
    times(count, (i) => {
      const out = Math.sqrt(i / count);
      return leaf(
        height * random.between(0.75, 1.1) * (1 - 0.3 * out),
        width,
        15 + 65 * out * random.between(0.5, 1.2),
        4,
        0.3,
      )
        .paint(({ y }) => blend(dark, light, (y / height) * 1.3))
        .turnY(i * 137.508 + random.between(-35, 35))
        .at(...discPoint(i, count, radius));
    }),
  );
}

/** A flower head that faces +Y. Petals rise by `lift` degrees and curl down by `curl`. */
export const petals = (
  count: number,
  length: number,
  width: number,
  [inner, outer]: Tones,
  lift = 20,
  curl = 35,
) =>
  leaf(length, width, curl, 6, 0.62)
    .paint((_, __, uv) => blend(inner, outer, uv.y * 1.6))
    .turnX(90 - lift)
    .ring(count);

/** A stem from the origin to `top`, with a head that looks towards `facing`. */
export const onStem = (head: Shape, top: V3, facing: V3, paint: Paint = C.green, radius = 0.02) =>
  join(
    tube(
      [[top[0] * 0.2, 0, top[2] * 0.2], [top[0] * 0.55, top[1] * 0.6, top[2] * 0.4], top],
      radius,
      5,
      5,
    ).paint(paint, 'leaf'),
    head.aim(facing).at(top[0], top[1], top[2] + radius),
  );

const MAPLE_HALF =
  '.18 .62 .36 .7 .3 .2 .52 .42 .58 .28 .86 .34 .74 .02 .86 -.08 .42 -.4 .47 -.58 .04 -.5 .04 -.95';

/** A maple leaf, 2 long, that faces +Z and is folded along its middle. */
export const mapleLeaf = (paint: Paint) =>
  join(mirrored(path(`M0 1 ${MAPLE_HALF} 0 -.95`)).map((half) => flat([half])))
    .warp(({ x, y }) => [x, y, Math.abs(x) * 0.28])
    .paint(({ x, y }) => blend(C.yellow, paint, 0.55 + Math.hypot(x, y + 0.4) * 0.6), 'leaf');

export const acorn = () =>
  join(
    lathe(
      curve(
        [
          [0, -0.15],
          [0.07, -0.1],
          [0.09, 0.03],
        ],
        4,
      ),
      10,
    ).paint(C.tan),
    join(
      egg(0.105, 0.065, 0.105, 10).at(0, 0.04),
      tube(
        [
          [0, 0.08, 0],
          [0.02, 0.15, 0],
        ],
        0.015,
        5,
      ),
    ).paint(C.brown),
  );

/** The convex hull of `points`, with its edges rounded by `radius`. */
function roundedHull(points: Vector3[], radius: number, directions: number): Shape {
  const around = times(directions, (i) => new Vector3(...spherePoint(i, directions)).multiplyScalar(radius));
  return Shape.of(
    new ConvexGeometry(points.flatMap((point) => around.map((offset) => offset.clone().add(point)))),
  );
}

/** A chiselled stone that stands on y = 0. `cap` covers its top with moss or snow of the given thickness. */
export function boulder(
  x: number,
  y: number,
  z: number,
  seed: number,
  cap?: { paint: Paint; thickness: number },
): Shape {
  const CORNERS = 22;
  const rounding = Math.min(x, y, z) * 0.1;
  const corners = times(CORNERS, (i) => {
    const point = new Vector3(...spherePoint(i, CORNERS)).add(
      new Vector3(hash(seed, i, 1), hash(seed, i, 2), hash(seed, i, 3)).subScalar(0.5).multiplyScalar(0.4),
    );
    point.setLength(0.86).applyAxisAngle(new Vector3(0, 1, 0), seed);
    return point.set(point.x * x, rounding + Math.max(0, point.y + 0.35) * y, point.z * z);
  });
  const stone = roundedHull(corners, rounding, 8).paint(
    (point, normal) =>
      blend('#565a70', '#aaa8b3', 0.1 + (point.y / y) * 0.3 + normal.y * 0.3 + 0.25 * hash(seed)),
    'matt',
  );
  if (!cap) return stone;
  const summit = corners.filter((point) => point.y > y * 0.74);
  return join(
    stone,
    roundedHull(summit, rounding + cap.thickness, 40)
      .warp((point) => point.toArray())
      .paint(cap.paint, 'matt'),
  );
}

/** A trunk or branch that tapers along its points. */
export const bough = (points: V3[], from: number, to: number, paint: Paint = C.brown) =>
  tube(points, taper(from, to), 8, points.length * 2).paint(paint, 'matt');

/** A rounded mass of foliage, shingled with leaves. */
export function foliage(
  centre: V3,
  radius: number,
  [dark, light]: Tones,
  leafSize: number,
  seed: number,
  tall = 0.85,
): Shape {
  const count = Math.round(7 * (radius / leafSize) ** 2);
  const shade = (height: number) => blend(dark, light, 0.42 + 0.55 * height);
  const blade = flat(path('M0 -.45 .4 -.1 .33 .35 0 .8 -.33 .35 -.4 -.1')).scale(leafSize);
  const leaves = times(count, (i) => {
    const [x, y, z] = spherePoint(i, count);
    return blade
      .paint((point) => shade(y + 0.5 * (hash(seed, i) - 0.5) + (point.y / leafSize) * 0.3), 'leaf')
      .turnZ(180 + 70 * (hash(seed, i, 1) - 0.5))
      .turnX(-(Math.asin(y) * 180) / Math.PI - 20)
      .turnY(i * 137.508)
      .at(x * radius, y * radius * tall, z * radius);
  });
  const core = egg(radius * 0.96, radius * tall * 0.96, radius * 0.96, 10).paint(
    (_, normal) => shade(normal.y - 0.3),
    'leaf',
  );
  return join(core, leaves)
    .turnY(seed * 50)
    .at(...centre);
}
