/*
 * Computes the light that falls on the patches of a model and returns one grid of samples per
 * patch, in patch order. The patches become a single triangle soup for ray casting, and each point
 * hit is mapped back to its patch and to the nearest sample there. Sun visibility comes first on a
 * fine grid; sun, lamp and sky light are then gathered on a coarser one, and bounces are iterated
 * over the stored hits without casting new rays. The steps share one ray and one set of position
 * and frame vectors, so a sample must be moved to before its frame is used. The remaining
 * functions read, smooth and join grids, or work out where and from which side a triangle was hit.
 */
import { BufferAttribute, BufferGeometry, DoubleSide, Ray, Vector3 } from 'three';
import { MeshBVH } from 'three-mesh-bvh';
import type { Model, Point } from './Model';
import { hash } from './noise';
import { type SkyColours, skyLight } from './Sky';
import type { Colour } from './Surface';

export interface Lamp {
  at: Point;
  /** The irradiance at a distance of one metre. */
  light: Colour;
  /** The radius of the light source: the larger, the softer the shadows. */
  size: number;
}

export interface Lighting {
  sky: SkyColours;
  lamps: Lamp[];
  /** Rays per sample. An interior lit through windows needs more than an open yard. */
  rays: number;
}

/** A grid of light samples over one patch: diffuse light, its dominant direction, and sun visibility. */
export interface LightGrid {
  /**
   * Samples are stored row by row, with six interleaved numbers per sample in `diffuse` and one in
   * `sun`.
   */
  columns: number;
  rows: number;
  /** Red, green, blue, then the dominant light direction along u, v and the normal. */
  diffuse: Float32Array;
  sunColumns: number;
  sunRows: number;
  /**
   * The share of sun rays that get through, from 0 to 1, without the angle of the surface or the
   * colour of the sun.
   */
  sun: Float32Array;
}

const DIFFUSE_PER_METRE = 18;
const SUN_PER_METRE = 56;
/**
 * Also the number of reflections that light can make before it reaches a sample.
 */
const BOUNCES = 5;
const GOLDEN = Math.PI * (3 - Math.sqrt(5));

/**
 * The extra sample closes the last interval, because samples lie at both ends: 2 m at 18 per metre
 * gives 36 intervals and 37 samples. Sides under 10 cm get a single sample in the middle.
 */
const sampleCount = (metres: number, perMetre: number, max: number) =>
  metres < 0.1 ? 1 : Math.min(max, Math.max(2, Math.round(metres * perMetre) + 1));

/** Bakes direct and bounced light from the sun, sky and lamps. */
export function bakeLighting(model: Model, lighting: Lighting, quality = 1): LightGrid[] {
  const { patches } = model;
  const rays = Math.max(12, Math.round(lighting.rays * quality));
  const positions: number[] = [];
  const owner: number[] = [];
  const uvs: number[] = [];
  const point = new Vector3();
  patches.forEach((patch, index) => {
    // The triangles are written out without shared vertices, so triangle k owns 9 numbers in
    // `positions`, 6 in `uvs` and 1 in `owner`. The lookups after a hit depend on this layout.
    const tessellation = patch.tessellate(0);
    for (const vertex of tessellation.triangles) {
      const [u, v] = [
        tessellation.points[vertex * 2] as number,
        tessellation.points[vertex * 2 + 1] as number,
      ];
      patch.at(u, v, point);
      positions.push(point.x, point.y, point.z);
      uvs.push(u, v);
    }
    for (let i = 0; i < tessellation.triangles.length / 3; i++) owner.push(index);
  });
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  // The indirect mode leaves the triangles in their original order. Otherwise a hit's faceIndex
  // would no longer match `owner`, `positions` and `uvs`.
  const bvh = new MeshBVH(geometry, { indirect: true, targetLeafSize: 6 });

  const first: number[] = [];
  let nodes = 0;
  const grids: LightGrid[] = patches.map(({ width, height, leaf }) => {
    // The density per axis grows with the square root of the quality, so the number of samples on
    // a large patch grows about in proportion to the quality itself.
    const columns = leaf ? 1 : sampleCount(width, DIFFUSE_PER_METRE * Math.sqrt(quality), 260);
    const rows = leaf ? 1 : sampleCount(height, DIFFUSE_PER_METRE * Math.sqrt(quality), 260);
    const sunColumns = leaf ? 1 : sampleCount(width, SUN_PER_METRE * Math.sqrt(quality), 900);
    const sunRows = leaf ? 1 : sampleCount(height, SUN_PER_METRE * Math.sqrt(quality), 900);
    // Samples of all diffuse grids are numbered in one sequence of nodes. This records where the
    // patch's own run begins.
    first.push(nodes);
    nodes += columns * rows;
    return {
      columns,
      rows,
      diffuse: new Float32Array(columns * rows * 6),
      sunColumns,
      sunRows,
      sun: new Float32Array(sunColumns * sunRows),
    };
  });

  const ray = new Ray();
  const [p, t, b, n] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  const [left, low] = [new Vector3(), new Vector3()];
  /** Sets the position and tangent frame for a sample of a patch, inset from its edge. */
  const moveToSample = (index: number, column: number, columns: number, row: number, rows: number) => {
    const patch = patches[index] as (typeof patches)[number];
    // Keeps samples 6 mm away from the edges, where rays could start inside an adjoining surface.
    // On a side of 2 m the margin is 0.003, so positions run from 0.003 to 0.997.
    const inset = (at: number, total: number, metres: number) => {
      if (total === 1) return 0.5;
      const margin = Math.min(0.12, 0.006 / metres);
      return margin + (at / (total - 1)) * (1 - 2 * margin);
    };
    const u = inset(column, columns, patch.width);
    const v = inset(row, rows, patch.height);
    patch.at(u, v, p);
    const step = 0.01;
    // The tangents are differences between two nearby points, clamped so that they stay on the
    // patch. `n` serves as scratch space here and holds the normal only after the cross product.
    patch.at(Math.max(0, u - step), v, left);
    t.copy(patch.at(Math.min(1, u + step), v, n))
      .sub(left)
      .normalize();
    patch.at(u, Math.max(0, v - step), low);
    b.copy(patch.at(u, Math.min(1, v + step), n))
      .sub(low)
      .normalize();
    n.crossVectors(t, b).normalize();
    // The two measured tangents need not be perpendicular. Rebuilding `b` from the normal and `t`
    // makes the frame orthonormal, which the ray directions rely on.
    b.crossVectors(n, t);
    return patch;
  };
  // Tests the shared `ray`, so its origin and direction must be set first. With an infinite
  // distance, any hit blocks.
  const isOccluded = (distance: number) => {
    const hit = bvh.raycastFirst(ray, DoubleSide);
    return hit !== null && hit.distance < distance;
  };

  const [sx, sy, sz] = lighting.sky.sun;
  const toSun = new Vector3(sx, sy, sz).normalize();
  const hasSun = Math.max(...lighting.sky.sunlight) > 0;
  patches.forEach((_, index) => {
    const grid = grids[index] as LightGrid;
    if (!hasSun) return;
    for (let row = 0, at = 0; row < grid.sunRows; row++) {
      for (let column = 0; column < grid.sunColumns; column++, at++) {
        const patch = moveToSample(index, column, grid.sunColumns, row, grid.sunRows);
        const facing = n.dot(toSun);
        // A surface turned away from the sun keeps its initial 0. Leaves go on, since they let
        // light through from behind.
        if (facing <= 0 && !patch.leaf) continue;
        let visible = 0;
        const samples = patch.leaf ? 4 : 2;
        for (let i = 0; i < samples; i++) {
          const spread = patch.leaf ? 0.06 : 0.012;
          // Starts 4 mm off the surface on the side that faces the sun, so the ray does not hit
          // its own patch. For a leaf lit from behind, that is the back.
          ray.origin.copy(p).addScaledVector(n, facing > 0 ? 0.004 : -0.004);
          ray.direction
            .copy(toSun)
            .addScaledVector(t, (hash(at, index, i) - 0.5) * spread)
            .addScaledVector(b, (hash(at, index, i + 9) - 0.5) * spread)
            .normalize();
          if (!isOccluded(Infinity)) visible++;
        }
        // Two rays give 0, 0.5 or 1, and four give quarter steps. The blur below softens these
        // steps.
        grid.sun[at] = visible / samples;
      }
    }
    blur(grid.sun, grid.sunColumns, grid.sunRows, 1, 0, 1);
  });

  // `base` collects light that rays meet straight from the sky or from emissive patches, and
  // `direct` holds sun and lamp light. Both stay fixed during the bounces.
  const base = new Float32Array(nodes * 3);
  const direct = new Float32Array(nodes * 3);
  const dominantDirection = new Float32Array(nodes * 3);
  // A value of 0 or more is the node that a ray hit, -2 means the sky, and -1 a back face that
  // gives no light.
  const hits = new Int32Array(nodes * rays).fill(-1);
  // The cap of 0.9 makes each reflection lose energy, so the bounces cannot grow without limit
  // even under a strong tint.
  const albedo = patches.map(({ surface, options }) =>
    surface.mean.map((value, i) => Math.min(0.9, value * (options.tint?.[i] ?? 1))),
  );
  const direction = new Vector3();
  /** The direction of a sample's j-th ray, cosine-weighted around the normal. */
  const rayDirection = (node: number, j: number) => {
    // Points on a golden-angle spiral fill a disc evenly and are then lifted onto the hemisphere.
    // This already weights directions by the cosine, so callers simply divide by `rays`. With 64
    // rays, j = 16 and no offset, r is 0.5 and the direction leans 30 degrees from the normal. The
    // result is the shared `direction`, built on the current frame.
    const angle = j * GOLDEN + hash(node, 3) * 6.283;
    const r = Math.sqrt((j + hash(node, 5)) / rays);
    return direction
      .copy(n)
      .multiplyScalar(Math.sqrt(Math.max(0, 1 - r * r)))
      .addScaledVector(t, r * Math.cos(angle))
      .addScaledVector(b, r * Math.sin(angle));
  };
  // Moves the shared frame to each sample before visiting it, in the order in which nodes are
  // numbered.
  const forEachNode = (visit: (patch: (typeof patches)[number], node: number, index: number) => void) => {
    patches.forEach((_, index) => {
      const { columns, rows } = grids[index] as LightGrid;
      for (let row = 0, node = first[index] as number; row < rows; row++) {
        for (let column = 0; column < columns; column++, node++) {
          visit(moveToSample(index, column, columns, row, rows), node, index);
        }
      }
    });
  };

  forEachNode((patch, node, index) => {
    const grid = grids[index] as LightGrid;
    const local = node - (first[index] as number);
    // A leaf takes between 0.35 and 0.85 of the sun from either side. Other surfaces follow the
    // cosine and get nothing from behind.
    const facing = patch.leaf ? 0.35 + 0.5 * Math.abs(n.dot(toSun)) : Math.max(0, n.dot(toSun));
    const u = grid.columns === 1 ? 0.5 : (local % grid.columns) / (grid.columns - 1);
    const v = grid.rows === 1 ? 0.5 : Math.floor(local / grid.columns) / (grid.rows - 1);
    const sun = sampleChannel(grid.sun, grid.sunColumns, grid.sunRows, u, v, 1, 0) * facing;
    for (let i = 0; i < 3; i++) direct[node * 3 + i] = sun * (lighting.sky.sunlight[i] as number);
    for (const lamp of lighting.lamps) {
      // Eight points jittered within a cube of the lamp's size produce the soft shadow, each
      // carrying an eighth of the light.
      for (let i = 0; i < 8; i++) {
        direction.set(...lamp.at).sub(p);
        direction.x += (hash(node, i, 21) - 0.5) * lamp.size;
        direction.y += (hash(node, i, 22) - 0.5) * lamp.size;
        direction.z += (hash(node, i, 23) - 0.5) * lamp.size;
        const distance = direction.length();
        direction.divideScalar(distance);
        const cos = patch.leaf ? 0.6 : direction.dot(n);
        if (cos <= 0) continue;
        ray.origin.copy(p).addScaledVector(n, 0.006);
        ray.direction.copy(direction);
        // Stops short of the lamp by three quarters of its size, so geometry right around the lamp
        // does not block its light.
        if (isOccluded(distance - lamp.size * 0.75)) continue;
        // Falls off with the squared distance, and the 0.03 keeps the weight finite close to the
        // lamp. At 2 m and straight on, the eight rays together give 1 / 4.03, about a quarter of
        // the lamp's light.
        const weight = cos / (distance * distance + 0.03) / 8;
        for (let c = 0; c < 3; c++) {
          direct[node * 3 + c] = (direct[node * 3 + c] as number) + weight * (lamp.light[c] as number);
        }
      }
    }
    for (let j = 0; j < rays; j++) {
      ray.origin.copy(p).addScaledVector(n, 0.005);
      ray.direction.copy(rayDirection(node, j));
      const hit = bvh.raycastFirst(ray, DoubleSide);
      if (!hit) {
        const light = skyLight(lighting.sky, ray.direction.x, ray.direction.y, ray.direction.z);
        for (let c = 0; c < 3; c++) {
          base[node * 3 + c] = (base[node * 3 + c] as number) + (light[c] as number) / rays;
        }
        hits[node * rays + j] = -2;
        continue;
      }
      const triangle = hit.faceIndex as number;
      const target = owner[triangle] as number;
      const other = patches[target] as (typeof patches)[number];
      const [u, v] = uvAt(positions, uvs, triangle, hit.point);
      const hitGrid = grids[target] as LightGrid;
      // The back of a solid patch leaves the ray at -1 and adds nothing, yet the ray still counts
      // in the division by `rays`.
      if (!other.leaf && !isFrontFace(positions, triangle, ray.direction)) continue;
      if (other.options.emissive) {
        for (let c = 0; c < 3; c++) {
          base[node * 3 + c] = (base[node * 3 + c] as number) + (other.options.emissive[c] as number) / rays;
        }
      }
      // Rounds to the nearest node of the patch that was hit. With 37 columns and 19 rows, u = 0.5
      // and v = 0.25 give row 5 and column 18, so node 203 of that patch.
      hits[node * rays + j] =
        (first[target] as number) +
        Math.round(v * (hitGrid.rows - 1)) * hitGrid.columns +
        Math.round(u * (hitGrid.columns - 1));
    }
  });

  const nodeOwner = new Int32Array(nodes);
  grids.forEach((grid, index) => {
    nodeOwner.fill(index, first[index], (first[index] as number) + grid.columns * grid.rows);
  });
  let indirect = base.slice();
  for (let bounce = 0; bounce < BOUNCES; bounce++) {
    // Each round starts again from `base` and reads the previous round's result, so light is not
    // counted twice. If all rays hit surfaces with reflectance 0.5 under a direct light of 1, the
    // rounds give 0.5, 0.75, 0.875 and so on towards 1.
    const next = base.slice();
    for (let node = 0; node < nodes; node++) {
      for (let j = 0; j < rays; j++) {
        const hit = hits[node * rays + j] as number;
        if (hit < 0) continue;
        const reflectance = albedo[nodeOwner[hit] as number] as number[];
        for (let c = 0; c < 3; c++) {
          next[node * 3 + c] =
            (next[node * 3 + c] as number) +
            (((indirect[hit * 3 + c] as number) + (direct[hit * 3 + c] as number)) *
              (reflectance[c] as number)) /
              rays;
        }
      }
    }
    indirect = next;
  }

  // Find the dominant direction of the diffuse light, which shades relief such as mortar joints and grain.
  forEachNode((_, node) => {
    // The small start value prevents a division by zero where no light arrives.
    let total = 1e-5;
    let [along, up, out] = [0, 0, 0];
    // Every second ray is enough for a direction, and green alone stands for brightness. Calling
    // rayDirection with the same node and j must give the ray that was cast earlier, or `hits`
    // would belong to other directions.
    for (let j = 0; j < rays; j += 2) {
      const hit = hits[node * rays + j] as number;
      if (hit === -1) continue;
      rayDirection(node, j);
      const light =
        hit === -2
          ? (skyLight(lighting.sky, direction.x, direction.y, direction.z)[1] as number)
          : ((indirect[hit * 3 + 1] as number) + (direct[hit * 3 + 1] as number)) *
            (albedo[nodeOwner[hit] as number]?.[1] ?? 0);
      total += light;
      along += light * direction.dot(t);
      up += light * direction.dot(b);
      out += light * direction.dot(n);
    }
    // Light from one side gives a vector about one unit long, while light from many sides partly
    // cancels out and leaves a shorter one.
    dominantDirection.set([along / total, up / total, out / total], node * 3);
  });

  grids.forEach((grid, index) => {
    const from = first[index] as number;
    for (let i = 0; i < grid.columns * grid.rows; i++) {
      for (let c = 0; c < 3; c++) {
        grid.diffuse[i * 6 + c] = indirect[(from + i) * 3 + c] as number;
        grid.diffuse[i * 6 + 3 + c] = dominantDirection[(from + i) * 3 + c] as number;
      }
    }
    for (let i = 0; i < grid.columns * grid.rows; i++) {
      const patch = patches[index] as (typeof patches)[number];
      for (let c = 0; c < 3; c++) {
        // The sun has its own finer grid; the remaining direct light comes from lamps.
        const at = (from + i) * 3 + c;
        const u = grid.columns === 1 ? 0.5 : (i % grid.columns) / (grid.columns - 1);
        const v = grid.rows === 1 ? 0.5 : Math.floor(i / grid.columns) / (grid.rows - 1);
        moveToSample(index, i % grid.columns, grid.columns, Math.floor(i / grid.columns), grid.rows);
        const facing = patch.leaf ? 0.35 + 0.5 * Math.abs(n.dot(toSun)) : Math.max(0, n.dot(toSun));
        // Must stay the same formula as in the pass that filled `direct`. Any difference would
        // leave sunlight in the diffuse grid, on top of the separate sun grid.
        const sun =
          sampleChannel(grid.sun, grid.sunColumns, grid.sunRows, u, v, 1, 0) *
          facing *
          (lighting.sky.sunlight[c] as number);
        grid.diffuse[i * 6 + c] =
          (grid.diffuse[i * 6 + c] as number) + Math.max(0, (direct[at] as number) - sun);
      }
    }
    for (let c = 0; c < 6; c++) blur(grid.diffuse, grid.columns, grid.rows, 6, c, 2);
    // Has to follow the blur, which treats the two edge columns separately and would pull them
    // apart again, leaving a visible seam.
    if (patches[index]?.closed) weldSeam(grid.diffuse, grid.columns, grid.rows, 6);
  });
  return grids;
}

/** Bilinearly samples one channel at (u, v) of a grid whose outer samples lie on the edges. */
export function sampleChannel(
  values: Float32Array,
  columns: number,
  rows: number,
  u: number,
  v: number,
  stride: number,
  channel: number,
): number {
  // Clamping keeps the reads inside the grid, and a single column or row simply returns its own
  // value. With 5 columns, u = 0.6 gives x = 2.4: 60% of column 2 and 40% of column 3.
  const x = Math.min(columns - 1, Math.max(0, u * (columns - 1)));
  const y = Math.min(rows - 1, Math.max(0, v * (rows - 1)));
  const x0 = Math.floor(x);
  const y0 = Math.floor(y);
  const x1 = Math.min(columns - 1, x0 + 1);
  const y1 = Math.min(rows - 1, y0 + 1);
  const at = (column: number, row: number) => values[(row * columns + column) * stride + channel] as number;
  const top = at(x0, y0) + (at(x1, y0) - at(x0, y0)) * (x - x0);
  const bottom = at(x0, y1) + (at(x1, y1) - at(x0, y1)) * (x - x0);
  return top + (bottom - top) * (y - y0);
}

/** Averages the first and last columns, which coincide on a closed patch. */
function weldSeam(values: Float32Array, columns: number, rows: number, stride: number): void {
  for (let row = 0; row < rows; row++) {
    for (let c = 0; c < stride; c++) {
      const first = row * columns * stride + c;
      const last = first + (columns - 1) * stride;
      const middle = ((values[first] as number) + (values[last] as number)) / 2;
      values[first] = middle;
      values[last] = middle;
    }
  }
}

/**
 * Smooths one channel with the weights 1, 2, 1 along the rows and then along the columns. The ends
 * repeat their own value, so 0, 0, 4, 0, 0 becomes 0, 1, 2, 1, 0 and a line of one sample stays as
 * it is.
 */
function blur(
  values: Float32Array,
  columns: number,
  rows: number,
  stride: number,
  channel: number,
  times: number,
): void {
  const line = new Float32Array(Math.max(columns, rows));
  const pass = (start: number, step: number, length: number) => {
    // Copies the line first, because the results are written in place and would otherwise feed
    // into their neighbours.
    for (let i = 0; i < length; i++) line[i] = values[start + i * step] as number;
    for (let i = 0; i < length; i++) {
      const before = line[Math.max(0, i - 1)] as number;
      const after = line[Math.min(length - 1, i + 1)] as number;
      values[start + i * step] = (before + 2 * (line[i] as number) + after) / 4;
    }
  };
  for (let i = 0; i < times; i++) {
    for (let row = 0; row < rows; row++) pass(row * columns * stride + channel, stride, columns);
    for (let column = 0; column < columns; column++) pass(column * stride + channel, columns * stride, rows);
  }
}

/**
 * Scratch vectors that both functions below overwrite, which avoids allocations for each ray.
 * Nothing may rely on their contents between calls.
 */
const [a, ab, ac, ap] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];

/**
 * The corner order defines the front: the cross product of two edges points out of it, and a ray
 * that arrives from there runs against it. A ray exactly along the surface counts as a back hit.
 */
function isFrontFace(positions: number[], triangle: number, direction: Vector3): boolean {
  a.fromArray(positions, triangle * 9);
  ab.fromArray(positions, triangle * 9 + 3).sub(a);
  ac.fromArray(positions, triangle * 9 + 6).sub(a);
  return ab.cross(ac).dot(direction) < 0;
}

/** Returns the (u, v) of a point on a triangle. */
function uvAt(positions: number[], uvs: number[], triangle: number, point: Vector3): [number, number] {
  a.fromArray(positions, triangle * 9);
  ab.fromArray(positions, triangle * 9 + 3).sub(a);
  ac.fromArray(positions, triangle * 9 + 6).sub(a);
  ap.copy(point).sub(a);
  const [d00, d01, d11] = [ab.dot(ab), ab.dot(ac), ac.dot(ac)];
  const [d20, d21] = [ap.dot(ab), ap.dot(ac)];
  // A triangle without area would divide by zero. With 1 instead, both weights become 0 and the
  // first corner's coordinates are returned.
  const area = d00 * d11 - d01 * d01 || 1;
  const v = (d11 * d20 - d01 * d21) / area;
  const w = (d00 * d21 - d01 * d20) / area;
  const vertex = (channel: number) => {
    const [c0, c1, c2] = [0, 2, 4].map((i) => uvs[triangle * 6 + i + channel] as number) as [
      number,
      number,
      number,
    ];
    // Weights the three corners and clamps away rounding errors, so the node computed from the
    // result stays inside its grid. With weights 0.25 and 0.5 and corner values 0, 1 and 1, the
    // result is 0.75.
    return Math.min(1, Math.max(0, c0 + (c1 - c0) * v + (c2 - c0) * w));
  };
  return [vertex(0), vertex(1)];
}
