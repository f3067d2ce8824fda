import { AxisEnum, rotateBy } from '#/host/manipulation/rotations';
import { calculateTwoTouchPinchDelta, calculateTwoTouchRotationAngle } from '#/host/manipulation/twoTouches';
import {
  type Camera,
  log,
  type Quaternion,
  Ray,
  raycastPlane,
  raycastRay,
  setRayFromCamera,
  Vector2,
  Vector3,
} from '#/runtime';
import type { TwoTouchTool } from '../gestures/measureTouchPairs';

// These tools turn pointer moves in normalized screen coordinates into changes of a 3D object. Methods ending in "By"
// write the change into `out`; those ending in "To" apply it to their last argument. The two-touch methods take the
// previous touches (x0, x1, y0, y1) and then the current ones.

/** Radians per screen unit. */
const POINTER_ROTATE_FACTOR = 1.9;
/** @public */
export const ROTATE_BY_FACTOR = 0.8;
/** @public */
export const ROTATION_AXIS = AxisEnum.up;

/** The minimum slope of a view ray, so that a pointer at or beyond the horizon still hits the drag plane. */
const MIN_SLOPE = 0.01;
const FAR = 1e6;
/** How much faster than the pointer an object moves along an axis that points nearly at the camera. */
const MAX_GAIN = 3;

const UP = new Vector3(0, 1, 0);
const DOWN = new Vector3(0, -1, 0);

const screenPoint = new Vector2();
const viewRay = new Ray();
const axisLine = new Ray();
const previousHit = new Vector3();
const previousDirection = new Vector3();
const basePoint = new Vector3();
const scaleChange = new Vector3();

function rayThrough(x: number, y: number, camera: Camera): Ray {
  return setRayFromCamera(viewRay, camera, screenPoint.set(x, y));
}

function hasCoordinates(a: unknown, b: unknown, c: unknown, d: unknown): boolean {
  if (Number.isFinite(a) && Number.isFinite(b) && Number.isFinite(c) && Number.isFinite(d)) return true;
  log.error('unable to calculate translation by, pointer values are undefined');
  return false;
}

function hitHorizontalPlane(x: number, y: number, camera: Camera, point: Vector3, out: Vector3): Vector3 {
  const ray = rayThrough(x, y, camera);
  const { origin, direction } = ray;
  direction.y = origin.y > point.y ? Math.min(direction.y, -MIN_SLOPE) : Math.max(direction.y, MIN_SLOPE);
  return raycastPlane(ray, point, UP, out.copy(point));
}

function translateAlongAxis(
  previousX: number,
  x: number,
  previousY: number,
  y: number,
  camera: Camera,
  point: Vector3,
  axis: Vector3,
  out: Vector3,
  held = point,
): Vector3 {
  if (!hasCoordinates(previousX, x, previousY, y) || (previousX === x && previousY === y))
    return out.set(0, 0, 0);
  axisLine.direction.copy(axis).normalize();
  axisLine.origin.copy(point).addScaledVector(axisLine.direction, -FAR);
  raycastRay(axisLine, rayThrough(previousX, previousY, camera), previousHit);
  previousDirection.copy(viewRay.direction);
  raycastRay(axisLine, rayThrough(x, y, camera), out);
  // A ray parallel to the axis yields the line's far origin, which must not fling the object away.
  if (previousHit.equals(axisLine.origin) || out.equals(axisLine.origin)) return out.set(0, 0, 0);
  const pointerDistance = viewRay.direction.distanceTo(previousDirection) * viewRay.origin.distanceTo(held);
  return out.sub(previousHit).clampLength(0, MAX_GAIN * pointerDistance);
}

function scaleBy(amount: number, objectScale: Vector3, divisor: number, out: Vector3): Vector3 {
  return divisor === 0 ? out.set(0, 0, 0) : out.copy(objectScale).multiplyScalar(amount / divisor);
}

/** Moves on the horizontal plane through a reference point. */
export class PointerDragHorizontal {
  getHorizontalTranslationBy(
    previousX: number,
    previousY: number,
    x: number,
    y: number,
    camera: Camera,
    point: Vector3,
    out: Vector3,
  ): Vector3 {
    if (!hasCoordinates(previousX, previousY, x, y)) return out.set(0, 0, 0);
    hitHorizontalPlane(previousX, previousY, camera, point, previousHit);
    return hitHorizontalPlane(x, y, camera, point, out).sub(previousHit);
  }
}

/** Moves on the vertical line through a reference point. Note that both x values come first. */
export class PointerDragVertical {
  getVerticalTranslationBy(
    previousX: number,
    x: number,
    previousY: number,
    y: number,
    camera: Camera,
    point: Vector3,
    out: Vector3,
  ): Vector3 {
    return translateAlongAxis(previousX, x, previousY, y, camera, point, DOWN, out);
  }
}

/** Moves on any line through a reference point. Note that both x values come first. */
export class PointerDragAlongAxis {
  readonly getAxisTranslationBy = translateAlongAxis;
}

/** Rotates about the object's own up axis. */
export class PointerDragRotate {
  getUpAxisRotateBy(dx: number, out: Quaternion): Quaternion {
    return this.getUpAxisRotateTo(dx, out.identity());
  }

  getUpAxisRotateTo(dx: number, quaternion: Quaternion): Quaternion {
    rotateBy(AxisEnum.up, POINTER_ROTATE_FACTOR * dx, quaternion);
    return quaternion;
  }
}

/** Grows with moves to the right or up. */
export class PointerDragUniformScale {
  getUniformScaleBy(dx: number, dy: number, objectScale: Vector3, divisor: number, out: Vector3): Vector3 {
    return scaleBy(dx + dy, objectScale, divisor, out);
  }

  getUniformScaleTo(dx: number, dy: number, objectScale: Vector3, divisor: number, scale: Vector3): Vector3 {
    return scale.add(scaleBy(dx + dy, objectScale, divisor, scaleChange));
  }
}

/** Rotates about the up axis of the object's parent. */
export class TwoTouchDragRotate {
  readonly getRotationBy: TwoTouchTool<[out: Quaternion], Quaternion> = (
    ax0,
    ax1,
    ay0,
    ay1,
    bx0,
    bx1,
    by0,
    by1,
    out,
  ) => this.getRotationTo(ax0, ax1, ay0, ay1, bx0, bx1, by0, by1, out.identity());

  readonly getRotationTo: TwoTouchTool<[quaternion: Quaternion], Quaternion> = (
    ax0,
    ax1,
    ay0,
    ay1,
    bx0,
    bx1,
    by0,
    by1,
    out,
  ) => {
    const angle = calculateTwoTouchRotationAngle(ax0, ax1, ay0, ay1, bx0, bx1, by0, by1);
    rotateBy(ROTATION_AXIS, ROTATE_BY_FACTOR * angle, out, true);
    return out;
  };
}

type ScaleTool = TwoTouchTool<[objectScale: Vector3, divisor: number, out: Vector3], Vector3>;

/** Grows as the fingers spread. */
export class TwoTouchDragUniformScale {
  readonly getUniformScaleBy: ScaleTool = (ax0, ax1, ay0, ay1, bx0, bx1, by0, by1, scale, divisor, out) =>
    scaleBy(calculateTwoTouchPinchDelta(ax0, ax1, ay0, ay1, bx0, bx1, by0, by1), scale, divisor, out);

  readonly getUniformScaleTo: ScaleTool = (ax0, ax1, ay0, ay1, bx0, bx1, by0, by1, scale, divisor, out) =>
    out.add(this.getUniformScaleBy(ax0, ax1, ay0, ay1, bx0, bx1, by0, by1, scale, divisor, scaleChange));
}

type LiftTool = TwoTouchTool<[camera: Camera, point: Vector3, out: Vector3], Vector3>;

/** Lifts with the midpoint of the fingers, on the vertical line where it meets the reference point's plane. */
export class TwoTouchDragVertical {
  readonly getVerticalTranslationBy: LiftTool = (
    ax0,
    ax1,
    ay0,
    ay1,
    bx0,
    bx1,
    by0,
    by1,
    camera,
    point,
    out,
  ) => {
    const previousX = (ax0 + ax1) / 2;
    const previousY = (ay0 + ay1) / 2;
    // Beyond the horizon the ray misses the plane, and the line passes through the reference point itself.
    raycastPlane(rayThrough(previousX, previousY, camera), point, UP, basePoint.copy(point));
    return translateAlongAxis(
      previousX,
      (bx0 + bx1) / 2,
      previousY,
      (by0 + by1) / 2,
      camera,
      basePoint,
      DOWN,
      out,
      // Near the horizon the base point is far behind the object.
      point,
    );
  };
}
