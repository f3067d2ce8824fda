import { type Box3, MathUtils, type PerspectiveCamera, Sphere, Vector3 } from 'three';

export type Point = Pick<Vector3, 'x' | 'y' | 'z'>;

interface Place {
  /** The bounds of the cropped mesh. */
  readonly bounds: Box3;
  isInsideCrop(point: Vector3): boolean;
}

/** A camera path shorter than this, in metres, gives no direction to look in. */
const MIN_DISTANCE = 0.5;
/** The view tilts down by this slope, since the floor shows more of a place than the sky. */
const TILT = 0.12;
const FROM_ABOVE = new Vector3(0.45, 0.7, 0.7).normalize();

/**
 * Returns the initial camera pose: where the capture began, or first came into the crop, looking at the middle of its
 * path inside. Otherwise above the whole cropped place.
 */
export function getInitialPose(
  frames: readonly Point[],
  place: Place,
  camera: Pick<PerspectiveCamera, 'fov' | 'aspect'>,
): { eye: Vector3; target: Vector3 } {
  const path = frames
    .map((frame) => new Vector3().copy(frame))
    .filter((position) => place.isInsideCrop(position));
  const [eye] = path;
  if (eye) {
    const target = path.reduce((sum, position) => sum.add(position), new Vector3()).divideScalar(path.length);
    const distance = eye.distanceTo(target);
    target.y -= distance * TILT;
    if (distance >= MIN_DISTANCE) return { eye, target };
  }
  const { center, radius } = place.bounds.getBoundingSphere(new Sphere());
  const halfAngle = Math.atan(Math.tan(MathUtils.degToRad(camera.fov / 2)) * Math.min(1, camera.aspect));
  const distance = Math.max(radius, MIN_DISTANCE) / Math.sin(halfAngle);
  return { eye: center.clone().addScaledVector(FROM_ABOVE, distance), target: center };
}
