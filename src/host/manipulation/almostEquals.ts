/*
 * Compares numbers, vectors and quaternions within an absolute tolerance. The vector and
 * quaternion versions apply the number check to each component, so the tolerance bounds each
 * difference and not the overall distance.
 */
import type { Quaternion, Vector3 } from '#/runtime';

const TOLERANCE = 1e-10;

export function almostEqualsNumber(a: number, b: number, tolerance = TOLERANCE): boolean {
  // Strict, so a tolerance of 0 rejects even equal numbers, and NaN equals nothing.
  return Math.abs(a - b) < tolerance;
}

export function almostEqualsVector3(a: Vector3, b: Vector3, tolerance = TOLERANCE): boolean {
  return (
    almostEqualsNumber(a.x, b.x, tolerance) &&
    almostEqualsNumber(a.y, b.y, tolerance) &&
    almostEqualsNumber(a.z, b.z, tolerance)
  );
}

/** The same rotation with opposite signs counts as different. */
export function almostEqualsQuaternion(a: Quaternion, b: Quaternion, tolerance = TOLERANCE): boolean {
  return (
    almostEqualsNumber(a.x, b.x, tolerance) &&
    almostEqualsNumber(a.y, b.y, tolerance) &&
    almostEqualsNumber(a.z, b.z, tolerance) &&
    almostEqualsNumber(a.w, b.w, tolerance)
  );
}

export const almostEquals = {
  vector3: almostEqualsVector3,
  quaternion: almostEqualsQuaternion,
  number: almostEqualsNumber,
};
