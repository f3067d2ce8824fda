import CameraControls from 'camera-controls';
import {
  Box3,
  MathUtils,
  Matrix4,
  PerspectiveCamera,
  Quaternion,
  Ray,
  Raycaster,
  Sphere,
  Spherical,
  Vector2,
  Vector3,
  Vector4,
} from 'three';

CameraControls.install({
  THREE: { Box3, Matrix4, Quaternion, Raycaster, Sphere, Spherical, Vector2, Vector3, Vector4 },
});

class BoundedCameraControls extends CameraControls {
  /** Unlike `setBoundary`, this does not count as a movement, which would overwrite a pose that a layer has set. */
  limitTarget(boundary: Box3): void {
    this._boundary.copy(boundary);
  }
}

export interface Pose {
  position: Vector3;
  quaternion: Quaternion;
}

interface Place {
  readonly bounds: Box3;
  distanceAlong(ray: Ray): number;
}

// Distances are in metres, speeds per second.
const DEFAULT_TARGET_DISTANCE = 5;
const MIN_DISTANCE = 0.3;
/** Sets how far a pinch, the wheel and a pan move in first person. */
const FLY_RADIUS = 4;
const WALK_SPEED = 2.5;
const TURN_SPEED = 1.4;
const ZOOM_SPEED = 1.2;
const FLOOR_CLEARANCE = 0.25;
/** Keeps the view from flipping at the poles. */
const POLE_MARGIN = 0.05;
/** A longer frame, as after a hidden tab, must not move the camera further. */
const MAX_STEP_SECONDS = 0.25;

/** `KeyboardEvent.code` values per axis: [positive, negative]. */
const AXES = {
  forward: [
    ['KeyW', 'ArrowUp'],
    ['KeyS', 'ArrowDown'],
  ],
  right: [
    ['KeyD', 'ArrowRight'],
    ['KeyA', 'ArrowLeft'],
  ],
  turn: [['KeyQ'], ['KeyE']],
  closer: [
    ['Equal', 'NumpadAdd'],
    ['Minus', 'NumpadSubtract'],
  ],
} as const;

const ray = new Ray();
const point = new Vector3();
const box = new Box3();

/**
 * Orbit and first-person controls for a camera. camera-controls moves a rig, and the camera follows the rig only
 * while the rig moves, so a pose that a layer sets is preserved exactly. In first person the rig orbits the eye: its
 * target is the camera's position.
 */
export class ViewerControls {
  private readonly rig = new PerspectiveCamera();
  private readonly controls: BoundedCameraControls;
  private readonly lifetime = new AbortController();
  private isFlying = false;
  /** The camera was moved from outside, and the rig has yet to follow. */
  private isRigStale = false;
  private hasHadInput = false;

  constructor(
    private readonly camera: PerspectiveCamera,
    element: HTMLElement,
    private readonly place: Place,
  ) {
    this.controls = new BoundedCameraControls(this.rig, element);
    this.controls.smoothTime = 0.3;
    this.controls.draggingSmoothTime = 0.09;
    this.controls.minPolarAngle = POLE_MARGIN;
    const onInput = () => {
      this.hasHadInput = true;
    };
    for (const type of ['pointerdown', 'wheel', 'keydown']) {
      window.addEventListener(type, onInput, { capture: true, passive: true, signal: this.lifetime.signal });
    }
  }

  isEnabled(): boolean {
    return this.controls.enabled;
  }

  /** Disabling the controls ends the current gesture and transition. */
  setEnabled(isEnabled: boolean): void {
    if (isEnabled === this.controls.enabled) return;
    this.controls.enabled = isEnabled;
    if (!isEnabled && !this.isRigStale) this.resetRig(this.controls.distance);
  }

  /** Switches between first person and orbiting, without moving the camera. */
  setFlying(isFlying: boolean): void {
    this.isFlying = isFlying;
    this.isRigStale = true;
  }

  /** Puts the camera at `eye`, orbiting `target`. */
  lookAt(eye: Vector3, target: Vector3): void {
    this.camera.position.copy(eye);
    this.camera.lookAt(target);
    this.resetRig(eye.distanceTo(target));
  }

  pose(): Pose {
    return { position: this.camera.position.clone(), quaternion: this.camera.quaternion.clone() };
  }

  getPosition(out: Vector3): Vector3 {
    return out.copy(this.camera.position);
  }

  getQuaternion(out: Quaternion): Quaternion {
    return out.copy(this.camera.quaternion);
  }

  setPosition(position: Vector3): void {
    this.camera.position.copy(position);
    this.isRigStale = true;
  }

  setQuaternion(quaternion: Quaternion): void {
    this.camera.quaternion.copy(quaternion);
    this.isRigStale = true;
  }

  /** Extensions request a focus as they load, which must not override the initial pose. */
  ignoreFocusUntilInput(): void {
    this.hasHadInput = false;
  }

  /** Turns smoothly towards a point, which becomes the centre of the orbit. */
  focusOnObject(target: unknown): void {
    if (!this.hasHadInput || !(target instanceof Vector3)) return;
    this.syncRig();
    const eye = this.camera.position;
    if (eye.distanceTo(target) < MIN_DISTANCE) return;
    if (this.isFlying) this.aimRig(point.subVectors(eye, target).setLength(FLY_RADIUS).add(eye), eye, true);
    else this.aimRig(eye, target, true);
  }

  moveDestinationTargetBy(offset: Vector3): void {
    this.syncRig();
    const { x, y, z } = this.controls.getTarget(point).add(offset);
    this.controls.moveTo(x, y, z, true);
  }

  /** Advances the damping and applies the held keys, given as `KeyboardEvent.code` values. */
  update(seconds: number, keys: ReadonlySet<string>): void {
    const { controls, rig, camera } = this;
    if (!controls.enabled) return;
    this.syncRig();
    this.configure();
    const step = Math.min(seconds, MAX_STEP_SECONDS);
    if (keys.size > 0) this.applyKeys(step, keys);
    if (!controls.update(step)) return;
    camera.quaternion.copy(rig.quaternion);
    if (this.isFlying) controls.getTarget(camera.position, false);
    else camera.position.copy(rig.position);
  }

  dispose(): void {
    this.lifetime.abort();
    this.controls.dispose();
  }

  private applyKeys(seconds: number, keys: ReadonlySet<string>): void {
    const { controls } = this;
    const axis = (name: keyof typeof AXES) => {
      const [positive, negative] = AXES[name].map((codes) => codes.some((code) => keys.has(code)));
      return (Number(positive) - Number(negative)) * seconds;
    };
    const speed = WALK_SPEED * (this.isFlying ? 1 : Math.max(1, controls.distance / DEFAULT_TARGET_DISTANCE));
    if (axis('forward')) controls.forward(axis('forward') * speed, true);
    if (axis('right')) controls.truck(axis('right') * speed, 0, true);
    if (axis('turn')) controls.rotate(axis('turn') * TURN_SPEED, 0, true);
    if (!axis('closer')) return;
    if (this.isFlying) controls.dollyInFixed(axis('closer') * speed, true);
    else controls.dolly(axis('closer') * ZOOM_SPEED * controls.distance, true);
  }

  /** The limits always include the current pose, so that none of them makes the camera jump. */
  private configure(): void {
    const { controls, rig, camera, isFlying } = this;
    const { bounds } = this.place;
    const size = bounds.getSize(point).length();
    rig.fov = camera.fov;
    // In first person the place follows the finger, a little faster than one to one.
    const rotateSpeed = isFlying ? (-1.5 * camera.fov) / 360 : 0.6;
    controls.azimuthRotateSpeed = rotateSpeed;
    controls.polarRotateSpeed = rotateSpeed;
    controls.infinityDolly = isFlying;
    controls.minDistance = isFlying ? FLY_RADIUS : Math.min(MIN_DISTANCE, controls.distance);
    controls.maxDistance = isFlying ? FLY_RADIUS : Math.max(size * 3, controls.distance);

    const target = controls.getTarget(point, false);
    const floor = bounds.min.y + FLOOR_CLEARANCE;
    const aboveFloor = Math.acos(MathUtils.clamp((floor - target.y) / controls.distance, -1, 1));
    const maxPolarAngle = isFlying ? Math.PI : Math.max(aboveFloor, controls.polarAngle);
    controls.maxPolarAngle = Math.min(maxPolarAngle, Math.PI - POLE_MARGIN);

    box.copy(bounds).expandByScalar(size / 2);
    box.min.y = isFlying ? floor : bounds.min.y;
    controls.limitTarget(box.expandByPoint(target));
  }

  /** After an external move, the orbit target is where the line of sight hits the place. */
  private syncRig(): void {
    if (!this.isRigStale) return;
    const distance = this.place.distanceAlong(this.lineOfSight());
    this.resetRig(Number.isFinite(distance) ? Math.max(distance, MIN_DISTANCE) : DEFAULT_TARGET_DISTANCE);
  }

  private resetRig(targetDistance: number): void {
    this.isRigStale = false;
    const sight = this.lineOfSight();
    if (this.isFlying) this.aimRig(sight.at(-FLY_RADIUS, point), sight.origin, false);
    else this.aimRig(sight.origin, sight.at(targetDistance, point), false);
    this.controls.update(0);
  }

  private aimRig(from: Vector3, to: Vector3, isSmooth: boolean): void {
    this.controls.setLookAt(from.x, from.y, from.z, to.x, to.y, to.z, isSmooth);
  }

  private lineOfSight(): Ray {
    ray.origin.copy(this.camera.position);
    ray.direction.set(0, 0, -1).applyQuaternion(this.camera.quaternion);
    return ray;
  }
}
