import type { Vector2 } from '#/runtime';

// Each function takes the first two touches of an earlier event A and of a later event B.

/** Returns the rotation in radians, counter-clockwise on screen. */
export function calculateTwoTouchRotationAngle(
  ax0: number,
  ax1: number,
  ay0: number,
  ay1: number,
  bx0: number,
  bx1: number,
  by0: number,
  by1: number,
): number {
  const angle = Math.atan2(by1 - by0, bx1 - bx0) - Math.atan2(ay1 - ay0, ax1 - ax0);
  // The angle wraps at ±π, which would look like a full rotation; ignore that step.
  return Math.abs(angle) >= Math.PI ? 0 : angle;
}

/** Returns the change in distance between the fingers. */
export function calculateTwoTouchPinchDelta(
  ax0: number,
  ax1: number,
  ay0: number,
  ay1: number,
  bx0: number,
  bx1: number,
  by0: number,
  by1: number,
): number {
  return Math.hypot(bx1 - bx0, by1 - by0) - Math.hypot(ax1 - ax0, ay1 - ay0);
}

/** The mean movement of the fingers. */
export function calculateTwoTouchSwipeDelta(
  ax0: number,
  ax1: number,
  ay0: number,
  ay1: number,
  bx0: number,
  bx1: number,
  by0: number,
  by1: number,
  out: Vector2,
): Vector2 {
  return out.set((bx0 - ax0 + bx1 - ax1) / 2, (by0 - ay0 + by1 - ay1) / 2);
}
