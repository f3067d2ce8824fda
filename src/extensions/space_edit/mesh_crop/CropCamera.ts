import { lookAt } from '#/host/manipulation/rotations';
import {
  Box3,
  clamp,
  deg2rad,
  Matrix4,
  Quaternion,
  Ray,
  type Transform,
  Vector3,
  type ViewUtils,
} from '#/runtime';
import { CropConstants } from './CropConstants';
import { getCameraPositionOnEllipsoidThatFitsScaledBox } from './cameraFit';

const VIEW_ANGLE = deg2rad(50);
const BLEND_PER_FRAME = 0.03;
/** How far ahead of the camera a flight's look-at point starts, in metres. */
const START_LOOK_DISTANCE = 5;

/** The crop is this box under a transform. */
const UNIT_BOX = new Box3(new Vector3(-0.5, -0.5, -0.5), new Vector3(0.5, 0.5, 0.5));

const createPose = () => ({ lookFrom: new Vector3(), lookAt: new Vector3() });

const vector = new Vector3();
const orientation = new Quaternion();
const blended = createPose();
const sight = new Ray();
const matrix = new Matrix4();

/** Orbits the crop box at a distance that frames it, and flies there when the box has changed. */
export class CropCamera {
  private azimuth: number = CropConstants.CAMERA_ORBIT_THETA_DEFAULT;
  private elevation: number = CropConstants.CAMERA_ORBIT_PHI_DEFAULT;
  private zoomFactor: number = CropConstants.CAMERA_ZOOM_FACTOR_DEFAULT;
  private boxYaw = 0;
  private readonly start = createPose();
  private readonly target = createPose();
  /** The progress from `start` to `target`. Null before the first flight. */
  private blend: number | null = null;

  /** The view's pose before the box was edited. */
  private before: ReturnType<typeof createPose> | null = null;

  /** `box` is the settled box, which its owner changes in place. */
  constructor(
    private readonly viewUtils: ViewUtils,
    private readonly box: Transform,
  ) {
    this.updateBoxYaw();
  }

  /** Remembers where the view is, so that `leave` can return it. */
  enter(): void {
    if (this.before) return;
    this.before = createPose();
    this.readViewPose(this.before);
  }

  /** Returns the view to where it was, but turns it to the box if it would not see it. */
  leave(): void {
    const { before, box, viewUtils } = this;
    if (!before) return;
    this.before = null;
    this.blend = null;
    const { lookFrom, lookAt: target } = before;
    sight.origin.copy(lookFrom);
    sight.direction.subVectors(target, lookFrom).normalize();
    const seesBox = sight.applyMatrix4(box.getMatrix(matrix).invert()).intersectsBox(UNIT_BOX);
    viewUtils.setPosition(lookFrom);
    viewUtils.setQuaternion(lookAt(lookFrom, seesBox ? target : box.position, orientation));
  }

  orbit(theta: number, phi: number): void {
    const { CAMERA_ORBIT_MIN_PHI, CAMERA_ORBIT_MAX_PHI } = CropConstants;
    this.azimuth += theta;
    this.elevation = clamp(this.elevation + phi, CAMERA_ORBIT_MIN_PHI, CAMERA_ORBIT_MAX_PHI);
    this.updateTarget();
  }

  zoom(factor: number): void {
    const { CAMERA_ZOOM_FACTOR_MIN, CAMERA_ZOOM_FACTOR_MAX } = CropConstants;
    this.zoomFactor = clamp(this.zoomFactor * factor, CAMERA_ZOOM_FACTOR_MIN, CAMERA_ZOOM_FACTOR_MAX);
    this.updateTarget();
  }

  /** The yaw offsets the azimuth, so that turning the box does not swing the camera around with it. */
  updateBoxYaw(): void {
    const { x, z } = this.box.getRight(vector);
    this.boxYaw = Math.atan2(x, z);
  }

  updateTarget(): void {
    const { box, target } = this;
    target.lookAt.copy(box.position);
    getCameraPositionOnEllipsoidThatFitsScaledBox(
      VIEW_ANGLE,
      box,
      this.azimuth + this.boxYaw,
      this.elevation,
      target.lookFrom,
    )
      .multiplyScalar(this.zoomFactor)
      .add(box.position);
  }

  /** Starts a flight from the view's current pose to the one that frames the box. */
  flyToBox(): void {
    this.readViewPose(this.start);
    this.updateTarget();
    this.blend = 0;
  }

  /** Stops where the view is now, so that the box stays under the finger that moves it. */
  hold(): void {
    this.readViewPose(this.target);
    this.blend = 1;
  }

  /** Advances one frame. The view is only moved if `isDriving`. */
  update(isDriving: boolean): void {
    if (this.blend === null) return;
    const { start, target, viewUtils } = this;
    this.blend = Math.min(this.blend + BLEND_PER_FRAME, 1);
    if (!isDriving) return;
    blended.lookFrom.lerpVectors(start.lookFrom, target.lookFrom, this.blend);
    blended.lookAt.lerpVectors(start.lookAt, target.lookAt, this.blend);
    viewUtils.setPosition(blended.lookFrom);
    viewUtils.setQuaternion(lookAt(blended.lookFrom, blended.lookAt, orientation));
  }

  private readViewPose(out: typeof blended): void {
    this.viewUtils.getPosition(out.lookFrom);
    out.lookAt
      .set(0, 0, -START_LOOK_DISTANCE)
      .applyQuaternion(this.viewUtils.getQuaternion(orientation))
      .add(out.lookFrom);
  }
}
