import { type Quaternion, Transform, Vector3 } from '#/runtime';
import { CropConstants } from './CropConstants';

interface Shape {
  getTransform(out: Transform): Transform;
  setTransform(transform: Transform): void;
}

const { SHAPE_MIN_SCALE, SHAPE_MAX_SCALE } = CropConstants;

const transform = new Transform();
const axis = new Vector3();

/** Scales about the centre, or about the middle of the bottom, which then stays at its height. */
export function scaleShapeBy(shape: Shape, delta: Vector3, keepsBottom: boolean): void {
  const { position, scale } = shape.getTransform(transform);
  const height = scale.y;
  scale.add(delta).clampScalar(SHAPE_MIN_SCALE, SHAPE_MAX_SCALE);
  if (keepsBottom) position.y += (scale.y - height) / 2;
  shape.setTransform(transform);
}

export function translateShapeBy(shape: Shape, delta: Vector3): void {
  shape.getTransform(transform).position.add(delta);
  shape.setTransform(transform);
}

/** Rotates in the shape's own frame. */
export function rotateShapeBy(shape: Shape, rotation: Quaternion): void {
  shape.getTransform(transform).quaternion.multiply(rotation);
  shape.setTransform(transform);
}

/** Moves one face along its normal by `delta`, within the size limits. The opposite face stays in place. */
export function extrudeShapeBy(
  shape: Shape,
  delta: Vector3,
  localNormal: Vector3,
  worldNormal: Vector3,
): void {
  const { position, scale } = shape.getTransform(transform);
  axis.copy(localNormal).multiply(localNormal);
  const extent = scale.dot(axis);
  scale.addScaledVector(axis, delta.dot(worldNormal)).clampScalar(SHAPE_MIN_SCALE, SHAPE_MAX_SCALE);
  position.addScaledVector(worldNormal, (scale.dot(axis) - extent) / 2);
  shape.setTransform(transform);
}
