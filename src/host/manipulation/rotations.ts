/*
 * Turns quaternions about axes, aims them along a direction and orbits positions around a centre.
 * Results are written into the caller's objects, while intermediate values live in module-level
 * scratch objects that each call overwrites. In these conventions forward is -z and up is +y.
 */
import { clamp, Matrix4, Quaternion, Spherical, Vector3 } from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';

export const AxisEnum = { right: 'right', up: 'up', forward: 'forward' } as const;
export type Axis = (typeof AxisEnum)[keyof typeof AxisEnum];

const ORIGIN = new Vector3();
const UP = new Vector3(0, 1, 0);
/**
 * Keyed by `unknown` so that any value can be looked up; an unrecognised axis yields undefined,
 * and `rotateBy` throws.
 */
const AXES = new Map<unknown, Vector3>([
  [AxisEnum.right, new Vector3(1, 0, 0)],
  [AxisEnum.up, UP],
  [AxisEnum.forward, new Vector3(0, 0, -1)],
]);

const scratchQuaternion = new Quaternion();
const scratchMatrix = new Matrix4();
const scratchVector = new Vector3();
const scratchSpherical = new Spherical();

/** Rotates in place about a local axis, or with `premultiply` about a parent axis. */
export function rotateBy(
  axis: Vector3 | Axis,
  angle: number,
  quaternion: Quaternion,
  premultiply = false,
): void {
  const vector = axis instanceof Vector3 ? axis : AXES.get(axis);
  if (!vector) throw new OxlError(`failed to get a valid axis: ${axis}`);
  const rotation = scratchQuaternion.setFromAxisAngle(vector, angle);
  if (premultiply) quaternion.premultiply(rotation);
  else quaternion.multiply(rotation);
}

/** Returns the rotation that looks from `eye` at `target`. */
export function lookAt(eye: Vector3, target: Vector3, out: Quaternion, up = UP): Quaternion {
  return out.setFromRotationMatrix(scratchMatrix.lookAt(eye, target, up));
}

/**
 * The length of `direction` does not matter, as it only serves as a target seen from the origin.
 */
export function lookInDirection(direction: Vector3, out: Quaternion, up = UP): Quaternion {
  return lookAt(ORIGIN, direction, out, up);
}

/** Angles from the vertical. */
export interface PolarLimits {
  /**
   * Null or absent means no limit on that side.
   */
  minPhi?: number | null;
  maxPhi?: number | null;
}

/** Orbits a position around a centre, in place, keeping its distance. */
export function rotateSpherical(
  deltaTheta: number,
  deltaPhi: number,
  center: Vector3,
  position: Vector3,
  limits?: PolarLimits | null,
): Vector3 {
  const spherical = scratchSpherical.setFromVector3(scratchVector.subVectors(position, center));
  // Deltas are subtracted, so a positive `deltaTheta` lowers theta and a positive `deltaPhi` moves
  // the position towards the top.
  spherical.theta -= deltaTheta;
  spherical.phi = clamp(
    spherical.phi - deltaPhi,
    limits?.minPhi ?? Number.NEGATIVE_INFINITY,
    limits?.maxPhi ?? Number.POSITIVE_INFINITY,
  );
  // `makeSafe` comes after the clamp, since a limit can itself put phi on a pole, where theta
  // loses its meaning.
  return position.setFromSpherical(spherical.makeSafe()).add(center);
}
