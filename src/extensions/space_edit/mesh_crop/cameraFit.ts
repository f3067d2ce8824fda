import { rotateSpherical } from '#/host/manipulation/rotations';
import { type Transform, Vector3 } from '#/runtime';

const ORIGIN = new Vector3();

/** The distance from which a segment of this length, seen face on, fills the view angle. @public */
export function getDistanceFromBox(viewAngle: number, length: number): number {
  return length / (2 * Math.tan(viewAngle / 2));
}

/** Writes the camera's offset from the box centre into `out`: a point on an ellipsoid from which the box fits the view. */
export function getCameraPositionOnEllipsoidThatFitsScaledBox(
  viewAngle: number,
  { quaternion, scale: { x, y, z } }: Transform,
  azimuth: number,
  elevation: number,
  out: Vector3,
): Vector3 {
  rotateSpherical(azimuth, elevation, ORIGIN, out.set(1, 0, 0)).applyQuaternion(quaternion);
  const widthFromAbove = Math.abs(Math.sin(azimuth) * x) + Math.abs(Math.cos(azimuth) * z);
  out.x *= getDistanceFromBox(viewAngle, Math.max(z, y)) + x;
  out.y *= getDistanceFromBox(viewAngle, widthFromAbove) + y;
  out.z *= getDistanceFromBox(viewAngle, Math.max(x, y)) + z;
  return out;
}
