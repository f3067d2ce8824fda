import type { Vector3 } from '#/runtime';

/** How far from the camera an object can land, in metres. A camera high above the place reaches further. */
const MAX_DISTANCE = 20;
const MAX_DISTANCE_PER_HEIGHT = 6;

/** Whether an object that lands at a point would be a dot for the user. */
export function isTooFar(point: Vector3, eye: Vector3): boolean {
  const maxDistance = Math.max(MAX_DISTANCE, MAX_DISTANCE_PER_HEIGHT * (eye.y - point.y));
  return point.distanceTo(eye) > maxDistance;
}
