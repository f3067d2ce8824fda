import {
  BoxGeometry,
  BufferGeometry,
  CatmullRomCurve3,
  Float32BufferAttribute,
  QuadraticBezierCurve,
  SplineCurve,
  Vector2,
  Vector3,
} from 'three';
import { along, cos, cycle, sin, times, type V2, type V3 } from './math';
import { Shape } from './Shape';

/** Builds a shape from flat arrays. Without normals, smooth ones are computed. */
export function mesh(
  positions: number[],
  index: number[],
  extra: { normals?: number[]; uvs?: number[] } = {},
): Shape {
  const geometry = new BufferGeometry().setIndex(index);
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  if (extra.normals) geometry.setAttribute('normal', new Float32BufferAttribute(extra.normals, 3));
  if (extra.uvs) geometry.setAttribute('uv', new Float32BufferAttribute(extra.uvs, 2));
  return Shape.of(geometry);
}

/** Connects rows of points. Seen from the front, a row runs to the right and the rows go up. */
export function loft(rows: V3[][], normals?: V3[][]): Shape {
  const points = rows.flat();
  const width = cycle(rows, 0).length;
  const apart = (a: number, b: number) =>
    new Vector3(...cycle(points, a)).distanceTo(new Vector3(...cycle(points, b))) > 1e-7;
  const index: number[] = [];
  for (let a = 0; a < points.length - width; a++) {
    if ((a + 1) % width === 0) continue;
    if (apart(a, a + 1)) index.push(a, a + 1, a + width + 1);
    if (apart(a + width, a + width + 1)) index.push(a, a + width + 1, a + width);
  }
  const uvs = points.flatMap((_, i) => [
    (i % width) / (width - 1),
    Math.floor(i / width) / (rows.length - 1),
  ]);
  return mesh(points.flat(), index, { uvs, normals: normals?.flat(2) });
}

/** A parametric surface; u and v run from 0 to 1. */
export const sheet = (columns: number, rows: number, at: (u: number, v: number) => V3) =>
  loft(along(rows, (v) => along(columns, (u) => at(u, v))));

/** Revolves a profile of (radius, height), listed from the bottom up, starting at +Z. */
export const lathe = (profile: V2[], sides = 20, degrees = 360) =>
  loft(profile.map(([r, y]) => along(sides, (u): V3 => [r * sin(u * degrees), y, r * cos(u * degrees)])));

/** A smooth profile through the points. */
export const curve = (points: V2[], steps = points.length * 3): V2[] =>
  new SplineCurve(points.map((point) => new Vector2(...point))).getPoints(steps).map(({ x, y }) => [x, y]);

/** Rounds the corners of a polyline. */
export function fillet(points: V2[], radius: number, steps = 2, closed = false): V2[] {
  return points.flatMap((point, i): V2[] => {
    if (!closed && (i === 0 || i === points.length - 1)) return [point];
    const corner = new Vector2(...point);
    const [from, to] = [-1, 1].map((side) => {
      const leg = new Vector2(...cycle(points, i + side)).sub(corner);
      return leg.setLength(Math.min(radius, leg.length() * 0.48)).add(corner);
    }) as [Vector2, Vector2];
    return new QuadraticBezierCurve(from, corner, to).getPoints(steps).map(({ x, y }) => [x, y]);
  });
}

/** A closed turned body with rounded corners; the profile leaves out the two points on the axis. */
export const turned = (profile: V2[], rounding: number, sides = 20) =>
  lathe(fillet([[0, cycle(profile, 0)[1]], ...profile, [0, cycle(profile, -1)[1]]], rounding), sides);

export const ball = (radius: number, sides = 14) =>
  lathe(
    along(Math.ceil(sides * 0.6), (t) => [radius * sin(t * 180), -radius * cos(t * 180)]),
    sides,
  );

export const egg = (x: number, y: number, z: number, sides = 14) => ball(1, sides).scale(x, y, z);

/** A rounded cylinder that stands on y = 0. */
export const drum = (radius: number, height: number, sides = 20, top = radius) =>
  turned(
    [
      [radius, 0],
      [top, height],
    ],
    Math.min(radius, height) * 0.25,
    sides,
  );

/** A rounded cylinder whose base is at z = 0 and whose top faces +Z. */
export const knob = (radius: number, depth: number, sides = 16) => drum(radius, depth, sides).turnX(90);

/** A level ring. */
export const torus = (radius: number, thickness: number, sides = 24, around = 8) =>
  lathe(
    along(around, (t) => [radius + thickness * sin(t * 360), -thickness * cos(t * 360)]),
    sides,
  );

/** A centred box with rounded edges. */
export function box(
  width: number,
  height: number,
  depth: number,
  rounding = Math.min(width, height, depth) * 0.2,
): Shape {
  const half = [width / 2, height / 2, depth / 2];
  // Small roundings need no more than a smooth-shaded chamfer.
  const stops = rounding > 0.06 * Math.max(width, height, depth) ? [1, 0.42, 0] : [1, 0];
  const segments = stops.length * 2 - 1;
  const geometry = new BoxGeometry(segments, segments, segments, segments, segments, segments);
  const positions = geometry.getAttribute('position');
  for (let i = 0; i < positions.count; i++) {
    const grid = new Vector3().fromBufferAttribute(positions, i).toArray();
    const normal = new Vector3(
      ...grid.map((at) => Math.sign(at) * cycle(stops, Math.round(segments / 2 - Math.abs(at)))),
    ).normalize();
    const core = new Vector3(...grid.map((at, axis) => Math.sign(at) * (cycle(half, axis) - rounding)));
    positions.setXYZ(i, ...core.addScaledVector(normal, rounding).toArray());
    geometry.getAttribute('normal').setXYZ(i, ...normal.toArray());
  }
  return Shape.of(geometry);
}

/** A round bar with rounded ends along a smooth curve through the points. */
export function tube(
  points: V3[],
  radius: number | ((t: number) => number),
  sides = 8,
  steps = points.length === 2 ? 1 : points.length * 3,
): Shape {
  const path = new CatmullRomCurve3(points.map((point) => new Vector3(...point)));
  const { normals, binormals, tangents } = path.computeFrenetFrames(steps);
  const ring = (row: number, cap: number) => {
    const size = typeof radius === 'number' ? radius : radius(row / steps);
    const centre = path.getPointAt(row / steps).addScaledVector(cycle(tangents, row), size * sin(cap));
    return along(
      sides,
      (u): V3 =>
        centre
          .clone()
          .addScaledVector(cycle(normals, row), size * cos(cap) * cos(u * 360))
          .addScaledVector(cycle(binormals, row), size * cos(cap) * sin(u * 360))
          .toArray(),
    );
  };
  const cap = sides > 6 ? [45, 90] : [90];
  return loft([
    ...cap.toReversed().map((angle) => ring(0, -angle)),
    ...times(steps + 1, (row) => ring(row, 0)),
    ...cap.map((angle) => ring(steps, angle)),
  ]);
}

/** A radius for `tube` that changes evenly from end to end. */
export const taper = (from: number, to: number) => (t: number) => from + (to - from) * t;

/** A folded leaf, petal or blade that grows up from the origin and bends towards +Z by `bend` degrees. */
export function leaf(length: number, width: number, bend = 40, rows = 4, widest = 0.5): Shape {
  const radius = length / ((bend * Math.PI) / 180);
  const skew = Math.log(0.5) / Math.log(widest);
  return sheet(2, rows, (u, row) => {
    // Rows crowd towards the tip, where the outline curves most.
    const v = row + 0.2 * sin(180 * row);
    const half = (width / 2) * Math.abs(sin(180 * v ** skew)) ** 0.6 * (v < 1 ? 1 : 0);
    const fold = radius + (u === 0.5 ? 0 : half * 0.35);
    return [(u * 2 - 1) * half, fold * sin(v * bend), radius - fold * cos(v * bend)];
  }).finish('leaf');
}
