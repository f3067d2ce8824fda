import { CameraComponent, Euler, Matrix4, Quaternion, Vector3 } from '#/runtime';
import { almostEqualsQuaternion, almostEqualsVector3 } from '../manipulation/almostEquals';

/** @public */
export const CameraDefaults = {
  near: 0.1,
  far: 1000,
  fov: CameraComponent.schema.fov,
  aspect: 1,
  x: 0,
  y: 1.75,
  z: 5,
};

const UP = new Vector3(0, 1, 0);
const HALF_TURN = new Quaternion().setFromEuler(new Euler(0, Math.PI, 0, 'XYZ'));
const HALF_TURN_MATRIX = new Matrix4().makeRotationFromQuaternion(HALF_TURN);

const scratchMatrix = new Matrix4();
const scratchQuaternion = new Quaternion();

/** The registry that owns a camera. */
export interface CameraOwner {
  notifyCameraChanged(): void;
}

/** A camera with a world pose, which can animate to another camera's view. Angles are in radians. */
export class CameraImplementation {
  readonly matrixWorld = new Matrix4();
  readonly position = new Vector3();
  readonly quaternion = new Quaternion();
  readonly scale = new Vector3(1, 1, 1);
  near = CameraDefaults.near;
  far = CameraDefaults.far;
  fov = CameraDefaults.fov;
  /** Whether other devices see it rotated by 180°. */
  flipZ = false;

  /** An unregistered camera has the id -1. */
  constructor(
    readonly name: string,
    readonly id: number,
    readonly iterator: CameraOwner,
  ) {}

  getName(): string {
    return this.name;
  }

  setFlipZ(flipZ: boolean): void {
    this.flipZ = flipZ;
  }

  setProjection(near: number, far: number, fov: number): void {
    this.near = near;
    this.far = far;
    this.fov = fov;
  }

  getFarZ(): number {
    return this.far;
  }

  getNearZ(): number {
    return this.near;
  }

  getFOV(): number {
    return this.fov;
  }

  getPosition(out: Vector3): Vector3 {
    return out.copy(this.position);
  }

  getQuaternion(out: Quaternion, applyFlip = true): Quaternion {
    out.copy(this.quaternion);
    return applyFlip && this.flipZ ? out.multiply(HALF_TURN) : out;
  }

  /** The flip rotates the world about its origin. */
  getWorldMatrix(out: Matrix4, applyFlip = false): Matrix4 {
    out.copy(this.matrixWorld);
    return applyFlip && this.flipZ ? out.premultiply(HALF_TURN_MATRIX) : out;
  }

  setWorldMatrix(matrix: Matrix4): void {
    if (this.matrixWorld.equals(matrix)) return;
    this.matrixWorld.copy(matrix).decompose(this.position, this.quaternion, this.scale);
  }

  setPosition(position: Vector3): void {
    if (this.position.equals(position)) return;
    this.position.copy(position);
    this.compose();
  }

  setQuaternion(quaternion: Quaternion): void {
    if (this.quaternion.equals(quaternion)) return;
    this.quaternion.copy(quaternion);
    this.compose();
  }

  /** Copies everything but the scale. */
  copy(camera: CameraImplementation): void {
    if (this.equals(camera)) return;
    camera.getWorldMatrix(this.matrixWorld);
    this.copyView(camera);
  }

  /** Copies the view, and keeps its own scale. */
  transitionFrom(camera: CameraImplementation): void {
    if (this.equals(camera)) return;
    this.copyView(camera);
    this.compose();
  }

  /** Interpolates towards another camera's view by `t`. */
  lerp(camera: CameraImplementation, t: number): void {
    if (t === 0 || this.equals(camera)) return;
    this.position.lerp(camera.position, t);
    this.quaternion.slerp(camera.getQuaternion(scratchQuaternion), t);
    const mix = (own: number, other: number) => own * (1 - t) + other * t;
    this.setProjection(mix(this.near, camera.near), mix(this.far, camera.far), mix(this.fov, camera.fov));
    this.compose();
  }

  compareTransform(
    position: Vector3,
    quaternion: Quaternion,
    positionTolerance?: number | null,
    rotationTolerance?: number | null,
  ): boolean {
    return (
      almostEqualsVector3(this.position, position, positionTolerance ?? 0.01) &&
      almostEqualsQuaternion(this.quaternion, quaternion, rotationTolerance ?? 0.01)
    );
  }

  lookAt(target: Vector3): void {
    this.setWorldMatrix(scratchMatrix.copy(this.matrixWorld).lookAt(this.position, target, UP));
  }

  distanceTo(camera: CameraImplementation): number {
    return this.position.distanceTo(camera.position);
  }

  equals(camera: CameraImplementation): boolean {
    return (
      camera === this ||
      (this.matrixWorld.equals(camera.matrixWorld) &&
        this.far === camera.far &&
        this.near === camera.near &&
        this.fov === camera.fov)
    );
  }

  /** Transform listeners are kept by the iterator. */
  addCameraTransformListener(_listener: unknown): never {
    throw new Error("CameraInterface: Deprecated - 'addCameraTransformListener'");
  }

  removeCameraTransformListener(_listener: unknown): never {
    throw new Error("CameraInterface: Deprecated - 'removeCameraTransformListener'");
  }

  private copyView(camera: CameraImplementation): void {
    camera.getPosition(this.position);
    camera.getQuaternion(this.quaternion);
    this.setProjection(camera.near, camera.far, camera.fov);
  }

  private compose(): void {
    this.matrixWorld.compose(this.position, this.quaternion, this.scale);
  }
}
