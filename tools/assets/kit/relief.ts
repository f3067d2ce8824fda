/*
 * Turns 2D outlines into flat faces, bevelled plates and thin layers that follow the surface of
 * another shape. All three start by sorting contours into polygons with holes and triangulating
 * them. Plates add lofted walls between two mirrored caps. Surface layers subdivide their
 * triangles until they follow the target closely, then lift the points along the surface normals.
 */
import { DoubleSide, Ray, ShapeUtils, Vector2, Vector3 } from 'three';
import { MeshBVH } from 'three-mesh-bvh';
import { along, cos, cycle, sin, type V3 } from './math';
import { contains, type Outline, simplify } from './outlines';
import type { Paint } from './palette';
import { type Finish, join, type Shape } from './Shape';
import { loft, mesh } from './solids';

type Triangle = [number, number, number];

/** Splits an outline into polygons: a counter-clockwise contour followed by its clockwise holes. */
function polygons(outline: Outline): Vector2[][][] {
  const contours = outline.map((contour) => simplify(contour, 1e-7));
  // A contour becomes a hole of the first other contour that contains all its points; one without
  // such a parent starts a polygon.
  const parents = contours.map((inner) =>
    contours.find((outer) => outer !== inner && inner.every(([x, y]) => contains(outer, x, y))),
  );
  return contours
    .filter((_, i) => !parents[i])
    .map((outer) =>
      [outer, ...contours.filter((_, i) => parents[i] === outer)].map((contour, i) => {
        const points = contour.map((point) => new Vector2(...point));
        // This reads as `isClockWise === (i > 0)`. `outwardOffsets` relies on the resulting
        // direction to point away from the material on holes too.
        return ShapeUtils.isClockWise(points) === i > 0 ? points : points.reverse();
      }),
    );
}

/**
 * The indices count through the outer contour and then the holes, the same order as
 * `polygon.flat()`, which callers use for the points.
 */
const triangulate = ([outer = [], ...holes]: Vector2[][]) =>
  ShapeUtils.triangulateShape(outer, holes) as Triangle[];

/** An outline as a flat face towards +Z. */
export const flat = (outline: Outline) =>
  join(
    polygons(outline).map((polygon) =>
      mesh(
        polygon.flat().flatMap(({ x, y }) => [x, y, 0]),
        triangulate(polygon).flat(),
      ),
    ),
  );

/** Extrudes an outline around z = 0. Its edge is rounded outwards by `bevel`, after growing by `grow`. */
export function slab(outline: Outline, depth: number, bevel = depth * 0.3, grow = 0, steps = 2): Shape {
  const quarter = along(steps, (t) => t * 90);
  // The rings run from the back face over the widest part to the front face. At 0 degrees a ring
  // lies on a face; at 90 it is pushed out by the full bevel. With depth 0.05 and bevel 0.004 the
  // widest rings lie at z = ±0.021.
  const rings = [
    ...quarter.map((angle) => [angle, -1] as const),
    ...quarter.toReversed().map((angle) => [angle, 1] as const),
  ];
  return join(
    polygons(outline).flatMap((polygon) => {
      const rims = polygon.map(outwardOffsets);
      const face = rims.map((rim) =>
        rim.map(({ point, offset }) => point.clone().addScaledVector(offset, grow)),
      );
      // Growing can make a contour cross itself, which cannot be triangulated: a flat band covers the gap.
      const cap = flat(polygon.map((contour) => contour.map(({ x, y }) => [x, y]))).at(0, 0, depth / 2);
      const walls = rims.map((rim, contour) => {
        // Runs one past the last point, so the wall closes on a repeated first point. Rounding
        // removes the float error of `t * rim.length`.
        const loop = along(rim.length, (t) => Math.round(t * rim.length));
        const rows = rings.map(([angle, side]) =>
          loop.map((i): V3 => {
            const { x, y } = cycle(cycle(face, contour), i)
              .clone()
              .addScaledVector(cycle(rim, i).offset, bevel * sin(angle));
            return [x, y, side * (depth / 2 - bevel + bevel * cos(angle))];
          }),
        );
        // At 0 degrees the sideways part vanishes and the normal points along Z; at 90 it points
        // straight outwards, so shading runs smoothly from face to wall.
        const normals = rings.map(([angle, side]) =>
          loop.map((i): V3 => {
            const { x, y } = cycle(rim, i).offset.clone().setLength(sin(angle));
            return [x, y, side * cos(angle)];
          }),
        );
        if (!grow) return loft(rows, normals);
        // The band lies flat in the plane of the cap, so it can reuse the normals of the end
        // rings.
        const band = (side: number) =>
          loop.map((i): V3 => [...cycle(rim, i).point.toArray(), (side * depth) / 2]);
        return loft([band(-1), ...rows, band(1)], [cycle(normals, 0), ...normals, cycle(normals, -1)]);
      });
      return [cap, cap.scale(1, 1, -1), ...walls];
    }),
  );
}

/** The outward direction at each point of a contour: a fan at sharp convex corners, a mitre elsewhere. */
function outwardOffsets(contour: Vector2[]): Array<{ point: Vector2; offset: Vector2 }> {
  // The normal lies to the right of the direction of travel: going from (0, 0) to (1, 0) gives (0,
  // -1), which is outside a counter-clockwise contour.
  const normalOf = (from: Vector2, to: Vector2) => new Vector2(to.y - from.y, from.x - to.x).normalize();
  return contour.flatMap((point, i) => {
    const before = normalOf(cycle(contour, i - 1), point);
    const after = normalOf(point, cycle(contour, i + 1));
    const middle = before.clone().add(after).normalize();
    // A positive cross product marks a convex corner, and a dot product below 0.6 a turn of more
    // than about 53 degrees.
    if (before.cross(after) > 0 && before.dot(after) < 0.6)
      return [before, middle, after].map((offset) => ({ point, offset }));
    // Dividing by the cosine of half the turn moves both neighbouring edges by the same distance:
    // an inner right angle gets length 1.41. The 0.5 caps the length at 2.
    return [{ point, offset: middle.divideScalar(Math.max(0.5, middle.dot(before))) }];
  });
}

/** The distance between two layers, as a share of the target's size. */
const DECAL_GAP = 0.0028;

export type Decal = readonly [outline: Outline, paint: Paint, finish?: Finish];

/** Projects outlines along -Z onto a shape, each a little above the one before. Returns only the decals. */
export function decals(target: Shape, ...layers: Decal[]): Shape {
  const tree = new MeshBVH(target.merged());
  const { size } = target;
  // Rays start in front of the whole target, so the first hit is its front surface.
  const front = target.bounds.max.z + size;
  const project = ({ x, y }: Vector2) => {
    // The small offset keeps the ray from slipping through a seam at x = 0.
    const ray = new Ray(new Vector3(x + size * 1e-4, y + size * 1e-4, front), new Vector3(0, 0, -1));
    const hit = tree.raycastFirst(ray, DoubleSide);
    if (!hit?.normal) throw new Error(`A decal misses its target at ${x.toFixed(2)}, ${y.toFixed(2)}`);
    return { point: hit.point, normal: hit.normal.normalize() };
  };
  // Compares the surface at the middle of an edge with the straight chord. At size 1 a gap above
  // 0.00196 asks for a split, well under the 0.0042 by which the first layer is lifted. Edges
  // shorter than size / 40 are left alone, which bounds the refinement.
  const cutsIn = (a: Vector2, b: Vector2) => {
    if (a.distanceTo(b) < size / 40) return false;
    const { point, normal } = project(a.clone().lerp(b, 0.5));
    const chord = project(a).point.lerp(project(b).point, 0.5);
    return Math.abs(point.sub(chord).dot(normal)) > size * DECAL_GAP * 0.7;
  };
  return join(
    layers.flatMap(([outline, paint, finish], layer) =>
      polygons(outline).map((polygon) => {
        const points = polygon.flat();
        // `refine` appends to `points`, so projecting must come after it; otherwise the triangles
        // would refer to positions that do not exist.
        const triangles = refine(points, triangulate(polygon), cutsIn);
        const hits = points.map(project);
        const lift = size * DECAL_GAP * (layer + 1.5);
        const positions = hits.flatMap(({ point, normal }) => point.addScaledVector(normal, lift).toArray());
        const normals = hits.flatMap(({ normal }) => normal.toArray());
        return mesh(positions, triangles.flat(), { normals }).paint(
          paint,
          finish ?? target.pieces[0]?.finish,
        );
      }),
    ),
  );
}

export const decorated = (target: Shape, ...layers: Decal[]) => join(target, decals(target, ...layers));

/** Splits edges while any `needsSplit`, keeping the triangles well shaped. Appends to `points`. */
function refine(
  points: Vector2[],
  initial: Triangle[],
  needsSplit: (a: Vector2, b: Vector2) => boolean,
): Triangle[] {
  // Maps each directed edge to the third corner of its triangle.
  const third = new Map<number, number>();
  // Packs two indices into one number, so there may be at most 65536 points. The edge from 2 to 3
  // becomes 131075.
  const key = (a: number, b: number) => a * 65536 + b;
  const ends = (edge: number) => [Math.floor(edge / 65536), edge % 65536] as const;
  const add = (a: number, b: number, c: number) =>
    third.set(key(a, b), c).set(key(b, c), a).set(key(c, a), b);
  const at = (i: number) => cycle(points, i);
  const angle = (a: number, corner: number, b: number) =>
    at(a)
      .clone()
      .sub(at(corner))
      .angleTo(at(b).clone().sub(at(corner)));
  const length = (edge: number) => at(ends(edge)[0]).distanceTo(at(ends(edge)[1]));
  const flipEdges = () => {
    let flipped = false;
    for (const edge of [...third.keys()]) {
      const [a, b] = ends(edge);
      const [c, d] = [third.get(edge), third.get(key(b, a))];
      // Flips when the opposite angles add up to more than 180 degrees, the Delaunay test. The
      // margin stops four points on a circle from flipping back and forth forever. Border edges,
      // and edges already removed in this pass, lack a side and are skipped.
      if (c === undefined || d === undefined || angle(a, c, b) + angle(a, d, b) < Math.PI + 1e-4) continue;
      third.delete(edge);
      third.delete(key(b, a));
      add(a, d, c);
      add(d, b, c);
      flipped = true;
    }
    return flipped;
  };
  for (const triangle of initial) add(...triangle);
  for (;;) {
    while (flipEdges());
    const edge = [...third.keys()]
      .sort((a, b) => length(b) - length(a))
      .find((key) => needsSplit(at(ends(key)[0]), at(ends(key)[1])));
    if (edge === undefined) break;
    const [a, b] = ends(edge);
    const middle = points.push(at(a).clone().lerp(at(b), 0.5)) - 1;
    // Both triangles beside the edge are split at the same point, so no crack opens between them;
    // a border edge has only one.
    for (const [from, to] of [
      [a, b],
      [b, a],
    ] as const) {
      const corner = third.get(key(from, to));
      if (corner === undefined) continue;
      third.delete(key(from, to));
      add(from, middle, corner);
      add(middle, to, corner);
    }
  }
  // A triangle is stored under its three edges; only the entry that starts at its lowest index is
  // kept. Of (4, 2, 7) that is (2, 7, 4).
  return [...third].map(([edge, c]): Triangle => [...ends(edge), c]).filter(([a, b, c]) => a < b && a < c);
}
