import { type BufferGeometry, FrontSide, Matrix4, type Ray, Triangle, type Vector2, Vector3 } from 'three';
import { MeshBVH } from 'three-mesh-bvh';
import type { PlaneAnchor } from '../types';

/** Feature points needed on a plane before it is detected. */
const POINTS_TO_DETECT = 10;
/** In square metres. Smaller faces, such as foliage, are ignored. */
const MIN_FACE_AREA = 0.01;
/** In square metres. Smaller flat patches are not planes. */
const MIN_PLANE_AREA = 0.25;
/** In metres. Parallel patches closer than this are merged. */
const THICKNESS = 0.08;

/** Rejects unrelated faces at the same height, which cover little of their bounding rectangle. */
const MIN_FILL_RATIO = 0.15;
/** Walls that differ by less than this angle are parallel. */
const WALL_STEP = Math.PI / 90;

export interface Plane {
  anchor: PlaneAnchor;
  pointCount: number;
  isDetected: boolean;
}

export interface SurfaceHit {
  point: Vector3;
  normal: Vector3;
  distance: number;
  face: number;
  plane: Plane | undefined;
}

interface Patch {
  normal: Vector3;
  area: number;
  faces: number[];
}

/** Ray casting and simulated plane detection on a place's mesh. */
export class Surfaces {
  readonly planes: Plane[] = [];
  private readonly bvh: MeshBVH;
  private readonly planeOfFace = new Map<number, Plane>();

  /** Triangles face the interior of the place. */
  constructor(private readonly geometry: BufferGeometry) {
    this.bvh = new MeshBVH(geometry, { indirect: true });
    this.findPlanes();
  }

  cast(ray: Ray, far = 100): SurfaceHit | undefined {
    const hit = this.bvh.raycastFirst(ray, FrontSide, 0, far);
    if (!hit?.face || hit.faceIndex == null) return undefined;
    return {
      point: hit.point,
      normal: hit.face.normal,
      distance: hit.distance,
      face: hit.faceIndex,
      plane: this.planeOfFace.get(hit.faceIndex),
    };
  }

  /** The texture UV of a hit. */
  uvAt({ face, point }: SurfaceHit, out: Vector2): Vector2 {
    const uv = this.geometry.getAttribute('uv');
    out.set(0, 0);
    for (const [i, corner] of corners.entries()) this.readCorner(face, i, corner);
    if (!uv || !Triangle.getBarycoord(point, ...corners, weights)) return out;
    for (let i = 0; i < 3; i++) {
      const vertex = this.vertex(face, i);
      const weight = weights.getComponent(i);
      out.x += weight * uv.getX(vertex);
      out.y += weight * uv.getY(vertex);
    }
    return out;
  }

  /** Counts a point seen on a plane. Returns true when the plane becomes detected. */
  addPoint(plane: Plane): boolean {
    if (plane.isDetected || ++plane.pointCount < POINTS_TO_DETECT) return false;
    plane.isDetected = true;
    return true;
  }

  private vertex(face: number, corner: number): number {
    const { index } = this.geometry;
    return index ? index.getX(face * 3 + corner) : face * 3 + corner;
  }

  private readCorner(face: number, corner: number, out: Vector3): Vector3 {
    return out.fromBufferAttribute(this.geometry.getAttribute('position'), this.vertex(face, corner));
  }

  private findPlanes(): void {
    const patches = new Map<string, Patch>();
    const [a, b, c] = [new Vector3(), new Vector3(), new Vector3()];
    const faces = (this.geometry.index?.count ?? this.geometry.getAttribute('position').count) / 3;
    for (let face = 0; face < faces; face++) {
      this.readCorner(face, 0, a);
      const normal = this.readCorner(face, 1, b)
        .sub(a)
        .cross(this.readCorner(face, 2, c).sub(a))
        .clone();
      const area = normal.length() / 2;
      if (area < MIN_FACE_AREA) continue;
      const snapped = snapNormal(normal.divideScalar(area * 2));
      if (!snapped) continue;
      const offset = Math.round(snapped.dot(a) / THICKNESS);
      const key = `${snapped.x.toFixed(3)} ${snapped.z.toFixed(3)} ${offset}`;
      const patch = patches.get(key) ?? { normal: snapped, area: 0, faces: [] };
      patches.set(key, patch);
      patch.area += area;
      patch.faces.push(face);
    }
    for (const patch of patches.values()) if (patch.area >= MIN_PLANE_AREA) this.addPlane(patch);
  }

  private addPlane({ normal, area, faces }: Patch): void {
    const axes = surfaceAxes(normal);
    const inverse = axes.clone().invert();
    const min = new Vector3(Infinity, Infinity, Infinity);
    const max = min.clone().negate();
    for (const face of faces) {
      for (let i = 0; i < 3; i++) {
        this.readCorner(face, i, corner).applyMatrix4(inverse);
        min.min(corner);
        max.max(corner);
      }
    }
    const [width, height] = [max.x - min.x, max.z - min.z];
    if (area < width * height * MIN_FILL_RATIO) return;
    const center = min.clone().add(max).multiplyScalar(0.5).applyMatrix4(axes);
    const plane: Plane = {
      anchor: {
        identifier: `plane-${this.planes.length}`,
        type: 'PLANE',
        worldTransform: axes.setPosition(center).toArray(),
        props: { alignment: normal.y > 0 ? 'horizontal' : 'vertical', width, height },
      },
      pointCount: 0,
      isDetected: false,
    };
    this.planes.push(plane);
    for (const face of faces) this.planeOfFace.set(face, plane);
  }
}

const corner = new Vector3();
const corners: [Vector3, Vector3, Vector3] = [new Vector3(), new Vector3(), new Vector3()];
const weights = new Vector3();
const UP = new Vector3(0, 1, 0);
const NORTH = new Vector3(0, 0, -1);

/** Snaps a normal to that of a floor or wall; undefined for a slope or a ceiling. */
function snapNormal({ x, y, z }: Vector3): Vector3 | undefined {
  if (y > 0.98) return new Vector3(0, 1, 0);
  if (Math.abs(y) > 0.08) return undefined;
  const angle = Math.round(Math.atan2(x, z) / WALL_STEP) * WALL_STEP;
  return new Vector3(Math.sin(angle), 0, Math.cos(angle));
}

/** A rotation whose +Y axis is the surface normal; on a floor its -Z axis matches the place's. */
export function surfaceAxes(normal: Vector3): Matrix4 {
  const up = Math.abs(normal.y) > 0.9 ? NORTH : UP;
  const right = new Vector3().crossVectors(up, normal).normalize();
  const back = new Vector3().crossVectors(right, normal);
  return new Matrix4().makeBasis(right, normal, back);
}
