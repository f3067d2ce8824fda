import { type Intersection, type Object3D, Plane, Ray, Raycaster, Vector3 } from 'three';
import type { Camera } from '../render/Camera';

/** Below this, two lines count as parallel. */
const PARALLEL_EPSILON = 1e-7;
const CENTER = { x: 0, y: 0 };

const scratchRay = new Ray();
const scratchPlane = new Plane();
const scratchVector = new Vector3();

/** Sets a ray from the camera through a screen point (-1 to 1, y up), by default the center of the view. */
export function setRayFromCamera(
  ray: Ray | null | undefined,
  camera: Camera,
  point: { x: number; y: number } = CENTER,
): Ray {
  const out = ray ?? new Ray();
  out.origin.setFromMatrixPosition(camera.getWorldMatrix());
  camera.unproject(out.direction.set(point.x, point.y, 0.5));
  out.direction.sub(out.origin).normalize();
  return out;
}

/** Intersects a ray with a plane. `out` is unchanged on a miss. */
export function raycastPlane(ray: Ray, planePoint: Vector3, planeNormal: Vector3, out: Vector3): Vector3 {
  scratchPlane.set(planeNormal, 0);
  scratchRay.copy(ray);
  scratchRay.origin.sub(planePoint);
  if (scratchRay.intersectPlane(scratchPlane, scratchVector)) out.copy(scratchVector.add(planePoint));
  return out;
}

/** Returns the point on ray A's line that is closest to ray B's line. It may lie behind A's origin. */
export function raycastRay(rayA: Ray, rayB: Ray, out: Vector3): Vector3 {
  const { origin, direction } = rayA;
  const between = scratchVector.subVectors(origin, rayB.origin);
  const a = direction.dot(direction);
  const b = direction.dot(rayB.direction);
  const c = rayB.direction.dot(rayB.direction);
  const d = direction.dot(between);
  const e = rayB.direction.dot(between);
  const denominator = a * c - b * b;
  const distance = denominator < PARALLEL_EPSILON ? 0 : (b * e - c * d) / denominator;
  return out.copy(scratchVector.copy(direction).normalize().multiplyScalar(distance).add(origin));
}

interface IndexedIntersection extends Intersection {
  indexIntoInputArray: number;
}

/** Raycasts against the objects, non-recursively. Hits are sorted nearest first. */
export function raycastAgainst(ray: Ray, objects: Object3D[]): IndexedIntersection[] {
  const indices = new Map<number, number>();
  objects.forEach(({ id }, index) => {
    console.log(id, index);
    indices.set(id, index);
  });
  return new Raycaster(ray.origin, ray.direction).intersectObjects(objects, false).map((hit) => {
    console.log(hit.object.id);
    const indexIntoInputArray = indices.get(hit.object.id);
    if (indexIntoInputArray === undefined) throw new Error('This should never happen.');
    return { ...hit, indexIntoInputArray };
  });
}
