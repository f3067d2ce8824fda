/*
 * Builds smooth solids from formulas instead of from hand-placed vertices. A solid is a function
 * that is negative inside and positive outside, plus a box that encloses it. `lump` and `limb`
 * make such solids, `blob` blends several into one, and `cushion` derives one from a flat outline;
 * the last two end in `surfaceNet`, which samples the function on a grid and meshes the places
 * where its sign changes. The values need not be exact distances, because the mesher divides by
 * the measured slope.
 */
import { Box3, Line3, Vector3 } from 'three';
import { cycle, type V3 } from './math';
import { contains, type Outline } from './outlines';
import { flat } from './relief';
import type { Shape } from './Shape';
import { mesh } from './solids';

/** An implicit solid: `distance` is negative inside. */
export interface Lump {
  distance(point: Vector3): number;
  bounds: Box3;
}

export function lump(centre: V3, x: number, y = x, z = x): Lump {
  const middle = new Vector3(...centre);
  const radii = new Vector3(x, y, z);
  const local = new Vector3();
  return {
    bounds: new Box3().setFromCenterAndSize(middle, radii.clone().multiplyScalar(2)),
    // First-order distance to an ellipsoid, exact for a sphere: with radius 2 and a point 3 from
    // the centre, `scaled` is 1.5 and the result 1.5 * 0.5 / 0.75 = 1. The second line divides
    // `local` again in place, so the order matters. The tiny terms avoid 0 / 0 at the centre,
    // where the result is about -1.
    distance(point) {
      const scaled = local.subVectors(point, middle).divide(radii).length() + 1e-9;
      return (scaled * (scaled - 1)) / (local.divide(radii).length() + 1e-9);
    },
  };
}

/** A capsule whose radius changes from end to end. */
export function limb(from: V3, to: V3, start: number, end = start): Lump {
  const line = new Line3(new Vector3(...from), new Vector3(...to));
  const nearest = new Vector3();
  return {
    bounds: lump(from, start).bounds.union(lump(to, end).bounds),
    // `t` is clamped to the segment, which rounds the ends. The radius follows `t`: from 0.2 to
    // 0.1 it is 0.15 halfway.
    distance(point) {
      const t = line.closestPointToPointParameter(point, true);
      return line.at(t, nearest).distanceTo(point) - (start + (end - start) * t);
    },
  };
}

/** Calls `make` for the left and the right side. */
export const sides = <T>(make: (side: number) => T): T[] => [make(-1), make(1)];

/** Melts lumps together over the distance `melt`. `cells` is the resolution along the longest side. */
export function blob(melt: number, cells: number, ...parts: Array<Lump | Lump[]>): Shape {
  const lumps = parts.flat();
  // The fresh box takes the unions, so the bounds of the lumps stay unchanged.
  const bounds = lumps.reduce((all, item) => all.union(item.bounds), new Box3());
  const distance = (point: Vector3) =>
    lumps.reduce((nearest, item) => {
      // A smooth minimum. Where two distances differ by `melt` or more, `overlap` is 0 and the
      // smaller one wins; where they are equal, the result drops by `melt` / 4, which fills the
      // crease. With `melt` 0.4, two distances of 0.1 give 0, so the surface passes there. `melt`
      // divides, so it must be above zero.
      const own = item.distance(point);
      const overlap = Math.max(0, melt - Math.abs(own - nearest)) / melt;
      return Math.min(own, nearest) - (overlap * overlap * melt) / 4;
    }, Number.MAX_VALUE);
  return surfaceNet({ distance, bounds: bounds.expandByScalar(melt / 3) }, cells);
}

/** Inflates an outline like a cushion of the given thickness. */
export function cushion(outline: Outline, thickness: number, cells = 26): Shape {
  // The inverse-cube potential of the edges is a distance without creases along the shape's middle.
  const inset = (x: number, y: number) => {
    // Sums the integral of 1 / distance³ along every edge, in closed form. `start` is the edge's
    // beginning measured along its direction from the foot of the perpendicular, and `across` the
    // squared perpendicular distance.
    let potential = 0;
    for (const contour of outline) {
      for (const [i, [ax, ay]] of contour.entries()) {
        const [bx, by] = cycle(contour, i + 1);
        const length = Math.hypot(bx - ax, by - ay);
        // Contours may repeat their first point at the end, as `HEART` does; that closing edge has
        // no length to divide by.
        if (length < 1e-9) continue;
        const start = ((ax - x) * (bx - ax) + (ay - y) * (by - ay)) / length;
        const across = (((ax - x) * (by - ay) - (ay - y) * (bx - ax)) / length) ** 2 + 1e-9;
        const slope = (s: number) => s / Math.sqrt(across + s * s);
        potential += (slope(start + length) - slope(start)) / across;
      }
    }
    // Even-odd rule: a point in a hole lies in two contours and counts as outside.
    const inside = outline.filter((contour) => contains(contour, x, y)).length % 2;
    return (inside ? 1 : -1) / Math.sqrt(potential);
  };
  const { bounds } = flat(outline);
  let deepest = 0;
  // Estimates the greatest depth from 400 samples in slightly slanted rows. At least one must fall
  // inside the outline, since `deepest` is a divisor below.
  for (let i = 0; i < 400; i++) {
    const { x, y } = bounds
      .getSize(new Vector3())
      .multiply(new Vector3((i % 20) / 20, i / 400, 0))
      .add(bounds.min);
    deepest = Math.max(deepest, inset(x, y));
  }
  // The profile is 1 at full depth, which puts the surface at half the thickness, and 0 at the
  // outline, where both faces meet. At depth 0.5 it is 0.625, so z is already 79% of the half
  // thickness.
  const distance = ({ x, y, z }: Vector3) => {
    const depth = inset(x, y) / deepest;
    return ((2 * z) / thickness) ** 2 - depth * (1.5 - 0.5 * Math.max(0, depth));
  };
  return surfaceNet({ distance, bounds: bounds.expandByVector(new Vector3(0, 0, thickness / 2)) }, cells);
}

/** Meshes an implicit solid with one vertex per surface cell, snapped onto the surface. */
function surfaceNet({ distance, bounds }: Lump, cells: number): Shape {
  const extent = bounds.getSize(new Vector3());
  const step = Math.max(extent.x, extent.y, extent.z) / cells;
  // Odd counts put a grid point at the centre, and the margin keeps the border outside the solid:
  // a length of 26 steps gets 29 points, one spare cell per end.
  const counts = extent.toArray().map((length) => 2 * Math.ceil(length / step / 2) + 3) as [
    number,
    number,
    number,
  ];
  const origin = bounds
    .getCenter(new Vector3())
    .addScaledVector(new Vector3(...counts).subScalar(1), -step / 2);
  const strides = [1, counts[0], counts[0] * counts[1]] as const;
  const pointAt = (i: number) =>
    new Vector3(i % counts[0], Math.floor(i / strides[1]) % counts[1], Math.floor(i / strides[2]))
      .multiplyScalar(step)
      .add(origin);
  const values = Float64Array.from({ length: strides[2] * counts[2] }, (_, i) => distance(pointAt(i)));
  const gradient = (point: Vector3, epsilon: number) =>
    new Vector3(
      ...[0, 1, 2].map((axis) => {
        const offset = new Vector3().setComponent(axis, epsilon);
        return (distance(point.clone().add(offset)) - distance(point.clone().sub(offset))) / (2 * epsilon);
      }),
    );

  // Keyed by the cell's lowest grid point. `index` equals the insertion order, so the list of
  // values below lines up with the triangle indices.
  const vertices = new Map<number, { index: number; sum: Vector3; count: number }>();
  const index: number[] = [];
  for (const [i, value] of values.entries()) {
    for (const [axis, stride] of strides.entries()) {
      // Past the end of the grid counts as outside.
      const next = values[i + stride] ?? 1;
      if (value < 0 === next < 0) continue;
      // Linear estimate of the zero: values -1 and 3 cross a quarter of the way along.
      const crossing = pointAt(i).lerp(pointAt(i + stride), value / (value - next));
      const [u, v] = [cycle(strides, axis + 1), cycle(strides, axis + 2)];
      // The four cells around this grid edge, in circular order. The winding below depends on
      // which end is inside, so that triangles face outwards.
      const quad = [i - u - v, i - v, i, i - u].map((cell) => {
        const vertex = vertices.get(cell) ?? { index: vertices.size, sum: new Vector3(), count: 0 };
        vertices.set(cell, vertex);
        vertex.sum.add(crossing);
        vertex.count++;
        return vertex.index;
      });
      index.push(
        ...(value < 0 ? [0, 1, 2, 0, 2, 3] : [0, 2, 1, 0, 3, 2]).map((corner) => cycle(quad, corner)),
      );
    }
  }
  const points = [...vertices.values()].map(({ sum, count }) => {
    const point = sum.divideScalar(count);
    // Newton steps towards the zero of the function, each limited to a third of a cell so that a
    // weak slope cannot throw the vertex far away.
    for (let pass = 0; pass < 3; pass++) {
      const slope = gradient(point, step / 50);
      point.sub(slope.multiplyScalar(distance(point) / (slope.lengthSq() + 1e-12)).clampLength(0, step / 3));
    }
    return point;
  });
  // A wider difference than the one used for snapping, which softens the shading across tight
  // creases.
  const normals = points.flatMap((point) =>
    gradient(point, step / 3)
      .normalize()
      .toArray(),
  );
  return mesh(
    points.flatMap((point) => point.toArray()),
    index,
    { normals },
  );
}
