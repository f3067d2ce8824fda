import { CatmullRomCurve3, Matrix4, ShapeUtils, Vector2, Vector3 } from 'three';
import { hash } from './noise';
import type { Colour, Surface } from './Surface';

export type Point = readonly [number, number, number];
export type Point2 = readonly [number, number];

export interface PatchOptions {
  /** Multiplies the surface's colour. */
  tint?: Colour;
  /** Texel density multiplier: above 1, the patch gets more of the atlas. */
  density?: number;
  /** Rotates the material by 90°, so that its grain runs along the other axis. */
  rotateGrain?: boolean;
  /** The material's offset. Random by default. */
  offset?: Point2;
  /** How much lighter worn edges are. */
  wear?: number;
  /** The coarsest level of detail that still shows it: 0, 1 or 2 (the default). */
  maxLod?: 0 | 1 | 2;
  /** Excluded from the collision mesh. */
  noCollision?: boolean;
  /** Emissive colour, in units of daylight. */
  emissive?: Colour;
}

/** The vertices (u, v) and triangle indices of a patch. */
interface Tessellation {
  points: number[];
  triangles: number[];
}

/**
 * A parametric surface patch: a rectangle of `width` by `height` metres, mapped into world space by `at`. Seen from
 * the front, u runs right and v up.
 */
export interface Patch {
  at(u: number, v: number, out: Vector3): Vector3;
  width: number;
  height: number;
  surface: Surface;
  tessellate(level: number): Tessellation;
  options: PatchOptions;
  offset: Point2;
  /** Double-sided, and lit from both sides. */
  leaf: boolean;
  /** Closed in u: the left and right edges meet. */
  closed: boolean;
}

const SQUARE: Tessellation = { points: [0, 0, 1, 0, 1, 1, 0, 1], triangles: [0, 1, 2, 0, 2, 3] };
const DIAMOND: Tessellation = { points: [0.5, 0, 1, 0.42, 0.5, 1, 0, 0.42], triangles: [0, 1, 2, 0, 2, 3] };

function tessellateGrid(columns: number, rows: number): Tessellation {
  const tessellation: Tessellation = { points: [], triangles: [] };
  for (let row = 0; row <= rows; row++) {
    for (let column = 0; column <= columns; column++) tessellation.points.push(column / columns, row / rows);
  }
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const a = row * (columns + 1) + column;
      const c = a + columns + 1;
      tessellation.triangles.push(a, a + 1, c + 1, a, c + 1, c);
    }
  }
  return tessellation;
}

/** The segment count at a level of detail. `min` preserves the shape's silhouette. */
const lodSegments = (count: number, level: number, min = 8) =>
  count <= min ? count : Math.max(min, Math.round(count / 2 ** level));

/** Builds the geometry of a place. Lengths are in metres, y is up, and patches are single-sided. */
export class Model {
  readonly patches: Patch[] = [];
  private matrix = new Matrix4();

  /** Runs `build` in a child transform: translated to `at`, rotated about Y and scaled uniformly. */
  group(at: Point, yaw: number, build: () => void, size = 1): void {
    const parent = this.matrix;
    this.matrix = parent
      .clone()
      .multiply(new Matrix4().makeTranslation(...at))
      .multiply(new Matrix4().makeRotationY(yaw))
      .multiply(new Matrix4().makeScale(size, size, size));
    build();
    this.matrix = parent;
  }

  /** Like `group`, with a rotation about any axis. */
  tilt(at: Point, axis: Point, angle: number, build: () => void): void {
    const parent = this.matrix;
    this.matrix = parent
      .clone()
      .multiply(new Matrix4().makeTranslation(...at))
      .multiply(new Matrix4().makeRotationAxis(new Vector3(...axis).normalize(), angle));
    build();
    this.matrix = parent;
  }

  private add(
    surface: Surface,
    width: number,
    height: number,
    at: Patch['at'],
    tessellate: Patch['tessellate'],
    options: PatchOptions,
    kind: 'flat' | 'leaf' | 'closed' = 'flat',
  ): void {
    const matrix = this.matrix;
    const seed = this.patches.length;
    this.patches.push({
      surface,
      width: Math.max(width, 0.004),
      height: Math.max(height, 0.004),
      at: (u, v, out) => at(u, v, out).applyMatrix4(matrix),
      tessellate,
      options,
      offset: options.offset ?? [hash(seed, 1) * 7, hash(seed, 2) * 7],
      leaf: kind === 'leaf',
      closed: kind === 'closed',
    });
  }

  /** A curved patch: `at` returns the position for u and v in 0..1. */
  sheet(
    surface: Surface,
    size: Point2,
    segments: Point2,
    at: (u: number, v: number) => Point,
    options: PatchOptions = {},
  ): void {
    this.add(
      surface,
      size[0],
      size[1],
      (u, v, out) => out.set(...at(u, v)),
      (level) => tessellateGrid(lodSegments(segments[0], level), lodSegments(segments[1], level)),
      options,
    );
  }

  /** A flat rectangle from its lower left corner, with the edge vectors `right` and `up`. */
  quad(surface: Surface, corner: Point, right: Point, up: Point, options: PatchOptions = {}): void {
    this.add(
      surface,
      Math.hypot(...right),
      Math.hypot(...up),
      (u, v, out) =>
        out.set(
          corner[0] + right[0] * u + up[0] * v,
          corner[1] + right[1] * u + up[1] * v,
          corner[2] + right[2] * u + up[2] * v,
        ),
      () => SQUARE,
      options,
    );
  }

  /** A flat polygon with holes. Its points are in metres along the unit vectors `right` and `up` from `corner`. */
  polygon(
    surface: Surface,
    corner: Point,
    right: Point,
    up: Point,
    outline: Point2[],
    holes: Point2[][] = [],
    options: PatchOptions = {},
  ): void {
    const xs = outline.map((point) => point[0]);
    const ys = outline.map((point) => point[1]);
    const [x0, y0] = [Math.min(...xs), Math.min(...ys)];
    const [width, height] = [Math.max(...xs) - x0, Math.max(...ys) - y0];
    const contour = outline.map((point) => new Vector2(...point));
    if (ShapeUtils.isClockWise(contour)) contour.reverse();
    const holeContours = holes.map((hole) => {
      const points = hole.map((point) => new Vector2(...point));
      return ShapeUtils.isClockWise(points) ? points : points.reverse();
    });
    const tessellation: Tessellation = {
      points: [...contour, ...holeContours.flat()].flatMap((point) => [
        (point.x - x0) / width,
        (point.y - y0) / height,
      ]),
      triangles: ShapeUtils.triangulateShape(contour, holeContours).flat(),
    };
    this.add(
      surface,
      width,
      height,
      (u, v, out) => {
        const x = x0 + u * width;
        const y = y0 + v * height;
        return out.set(
          corner[0] + right[0] * x + up[0] * y,
          corner[1] + right[1] * x + up[1] * y,
          corner[2] + right[2] * x + up[2] * y,
        );
      },
      () => tessellation,
      options,
    );
  }

  /**
   * A box whose bottom centre is at `base`. `sides` selects the faces to build: (l)eft, (r)ight, (f)ront towards +z,
   * (b)ack, (t)op, (u)nderside.
   */
  box(surface: Surface, base: Point, size: Point, options: PatchOptions = {}, sides = 'lrfbt'): void {
    const [x, y, z] = base;
    const [w, h, d] = size;
    const [x0, x1, z0, z1] = [x - w / 2, x + w / 2, z - d / 2, z + d / 2];
    const sideOptions = { ...options, rotateGrain: options.rotateGrain ?? h > Math.max(w, d) };
    const capOptions = { ...options, rotateGrain: options.rotateGrain ?? d > w };
    if (sides.includes('f')) this.quad(surface, [x0, y, z1], [w, 0, 0], [0, h, 0], sideOptions);
    if (sides.includes('b')) this.quad(surface, [x1, y, z0], [-w, 0, 0], [0, h, 0], sideOptions);
    if (sides.includes('r')) this.quad(surface, [x1, y, z1], [0, 0, -d], [0, h, 0], sideOptions);
    if (sides.includes('l')) this.quad(surface, [x0, y, z0], [0, 0, d], [0, h, 0], sideOptions);
    if (sides.includes('t')) this.quad(surface, [x0, y + h, z1], [w, 0, 0], [0, 0, -d], capOptions);
    if (sides.includes('u')) this.quad(surface, [x0, y, z0], [w, 0, 0], [0, 0, d], capOptions);
  }

  /** A surface of revolution: `profile` lists [radius, height] pairs from the bottom up. */
  lathe(surface: Surface, base: Point, profile: Point2[], sides = 16, options: PatchOptions = {}): void {
    const steps = [0];
    for (let i = 1; i < profile.length; i++) {
      const [a, b] = [profile[i - 1] as Point2, profile[i] as Point2];
      steps.push((steps[i - 1] as number) + Math.hypot(b[0] - a[0], b[1] - a[1]));
    }
    const length = steps.at(-1) as number;
    const rows = steps.map((step) => step / length);
    const widest = Math.max(...profile.map((point) => point[0]));
    const tessellate = (level: number) => {
      const grid = tessellateGrid(lodSegments(sides, level), profile.length - 1);
      const columns = lodSegments(sides, level) + 1;
      for (let i = 0; i < grid.points.length / 2; i++)
        grid.points[i * 2 + 1] = rows[Math.floor(i / columns)] as number;
      return grid;
    };
    this.add(
      surface,
      Math.PI * 2 * widest,
      length,
      (u, v, out) => {
        let i = 1;
        while (i < rows.length - 1 && (rows[i] as number) < v) i++;
        const [a, b] = [profile[i - 1] as Point2, profile[i] as Point2];
        const [from, to] = [rows[i - 1] as number, rows[i] as number];
        const t = (v - from) / Math.max(1e-6, to - from);
        const radius = a[0] + (b[0] - a[0]) * t;
        const angle = u * Math.PI * 2;
        return out.set(
          base[0] + Math.sin(angle) * radius,
          base[1] + a[1] + (b[1] - a[1]) * t,
          base[2] + Math.cos(angle) * radius,
        );
      },
      tessellate,
      options,
      'closed',
    );
  }

  /** A horizontal disc that faces up, or down if `below` is set. */
  disc(
    surface: Surface,
    centre: Point,
    radius: number,
    sides = 16,
    options: PatchOptions = {},
    below = false,
  ): void {
    const outline: Point2[] = Array.from({ length: sides }, (_, i) => [
      Math.sin((i / sides) * Math.PI * 2) * radius,
      Math.cos((i / sides) * Math.PI * 2) * radius,
    ]);
    this.polygon(surface, centre, [1, 0, 0], [0, 0, below ? 1 : -1], outline, [], options);
  }

  /** A tube through the points. The radius may vary along it. */
  tube(
    surface: Surface,
    points: Point[],
    radius: number | ((t: number) => number),
    sides = 8,
    steps = points.length * 3,
    options: PatchOptions = {},
  ): void {
    const curve = new CatmullRomCurve3(points.map((point) => new Vector3(...point)));
    const straight = points.length === 2;
    const rows = straight ? 1 : steps;
    const frames = curve.computeFrenetFrames(rows, false);
    const length = curve.getLength();
    const size = typeof radius === 'number' ? () => radius : radius;
    const centre = new Vector3();
    this.add(
      surface,
      Math.PI * 2 * size(0.5),
      length,
      (u, v, out) => {
        curve.getPointAt(Math.min(1, Math.max(0, v)), centre);
        const row = Math.min(rows - 1, Math.max(0, Math.floor(v * rows)));
        const t = v * rows - row;
        const angle = u * Math.PI * 2;
        const [sin, cos, r] = [Math.sin(angle), Math.cos(angle), size(v)];
        const [n0, n1] = [frames.normals[row] as Vector3, frames.normals[row + 1] as Vector3];
        const [b0, b1] = [frames.binormals[row] as Vector3, frames.binormals[row + 1] as Vector3];
        const lerp = (a: number, b: number) => a + (b - a) * t;
        return out.set(
          centre.x + r * (cos * lerp(n0.x, n1.x) + sin * lerp(b0.x, b1.x)),
          centre.y + r * (cos * lerp(n0.y, n1.y) + sin * lerp(b0.y, b1.y)),
          centre.z + r * (cos * lerp(n0.z, n1.z) + sin * lerp(b0.z, b1.z)),
        );
      },
      (level) => tessellateGrid(lodSegments(sides, level, 4), lodSegments(rows, level)),
      options,
      'closed',
    );
  }

  /** A pointed leaf or petal that extends from `stem` by `along`. `across` is its width vector. */
  leaf(surface: Surface, stem: Point, along: Point, across: Point, options: PatchOptions = {}): void {
    const droop = 0.18 * Math.hypot(...along);
    this.add(
      surface,
      Math.hypot(...across),
      Math.hypot(...along),
      (u, v, out) =>
        out.set(
          stem[0] + across[0] * (u - 0.5) + along[0] * v,
          stem[1] + across[1] * (u - 0.5) + along[1] * v - droop * v * v,
          stem[2] + across[2] * (u - 0.5) + along[2] * v,
        ),
      () => DIAMOND,
      { density: 0.5, noCollision: true, ...options },
      'leaf',
    );
  }
}
