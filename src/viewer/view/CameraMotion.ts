import { Euler, MathUtils, type PerspectiveCamera, Quaternion, Ray, Vector3 } from 'three';
import { Glide } from './Glide';

export interface Pose {
  position: Vector3;
  quaternion: Quaternion;
}

/** Keeps the view from flipping at the poles, in radians. */
const MAX_PITCH = Math.PI / 2 - 0.05;
/** An orbit with less than this left, in radians, can change its pivot without a jolt. */
const NEARLY_OVER = 0.01;

const euler = new Euler(0, 0, 0, 'YXZ');
const inverse = new Quaternion();

/**
 * Spreads turns and moves of a camera over the next frames. There is no pose but the camera's own, so one that is set from
 * outside stays exactly as it is. Angles are in radians, and contain the pitch as `x` and the yaw as `y`.
 */
export class CameraMotion {
  private readonly looking = new Glide();
  private readonly orbiting = new Glide();
  private readonly moving = new Glide();
  /** What `orbit` turns around. It moves along with the camera. */
  readonly pivot = new Vector3();

  constructor(
    private readonly camera: PerspectiveCamera,
    private readonly getFloor: () => number,
  ) {}

  /** Turns on the spot. */
  look(angles: Vector3, seconds: number): void {
    this.looking.add(angles, seconds);
  }

  /** Turns on the spot towards a point, as seen from where the camera will be. */
  lookAt(target: Vector3, seconds: number): void {
    const { position, quaternion } = this.getGoal();
    const { x, y, z } = target.clone().sub(position);
    euler.setFromQuaternion(quaternion);
    const yaw = Math.atan2(-x, -z) - euler.y;
    const shorterYaw = Math.atan2(Math.sin(yaw), Math.cos(yaw));
    this.look(new Vector3(Math.atan2(y, Math.hypot(x, z)) - euler.x, shorterYaw, 0), seconds);
  }

  /** Turns around the pivot. Where that would lead below the floor, the view tilts on the spot, and later tilts back first. */
  orbit(angles: Vector3, seconds: number): void {
    const goal = this.getGoal();
    const lowest = this.getLowest(goal);
    const { x, y, z } = this.pivot.clone().sub(goal.position);
    const tilt = euler.setFromQuaternion(goal.quaternion).x - Math.atan2(y, Math.hypot(x, z));
    turn(goal, angles, this.pivot);
    const isBlocked = goal.position.y < lowest;
    const onSpot = isBlocked ? angles.x : Math.min(Math.max(angles.x, -tilt), 0);
    this.look(new Vector3(onSpot, 0, 0), seconds);
    this.orbiting.add(new Vector3(angles.x - onSpot, angles.y, 0), seconds);
  }

  /** `pivot` is as seen from where the camera will be. */
  setPivot(pivot: Vector3): void {
    this.pivot.copy(pivot).sub(this.moving.remaining);
  }

  /** Moves, but not below the floor. Returns the actual offset. */
  move(offset: Vector3, seconds: number): Vector3 {
    const goal = this.getGoal();
    const drop = this.getLowest(goal) - goal.position.y;
    const actual = offset.clone().setY(Math.max(offset.y, drop));
    this.moving.add(actual, seconds);
    return actual;
  }

  /** How far the camera still turns on the spot. */
  getRemainingLook(): number {
    return this.looking.remaining.length();
  }

  isOrbiting(): boolean {
    return this.orbiting.remaining.length() > NEARLY_OVER;
  }

  stopLooking(): void {
    this.looking.stop();
  }

  stop(): void {
    for (const movement of [this.looking, this.orbiting, this.moving]) movement.stop();
  }

  update(seconds: number): void {
    const { camera, looking, orbiting, moving } = this;
    const lowest = this.getLowest(camera);
    if (!looking.isOver()) turn(camera, looking.step(seconds));
    if (!orbiting.isOver()) turn(camera, orbiting.step(seconds), this.pivot);
    if (!moving.isOver()) {
      const step = moving.step(seconds);
      camera.position.add(step);
      this.pivot.add(step);
    }
    camera.position.y = Math.max(camera.position.y, lowest);
  }

  /** Where the camera will be after all movements. */
  getGoal(): Pose {
    const goal = { position: this.camera.position.clone(), quaternion: this.camera.quaternion.clone() };
    turn(goal, this.looking.remaining);
    turn(goal, this.orbiting.remaining, this.pivot);
    goal.position.add(this.moving.remaining);
    return goal;
  }

  /** The line of sight from there. */
  getSight(): Ray {
    const { position, quaternion } = this.getGoal();
    return new Ray(position, new Vector3(0, 0, -1).applyQuaternion(quaternion));
  }

  /** The camera may already be below the floor, where a layer has put it. */
  getLowest({ position }: Pose): number {
    return Math.min(this.getFloor(), position.y);
  }
}

/** Turns a pose around a pivot, or on the spot without one. This removes a roll that a layer has left. */
function turn({ position, quaternion }: Pose, { x: pitch, y: yaw }: Vector3, pivot?: Vector3): void {
  if (pivot) position.sub(pivot).applyQuaternion(inverse.copy(quaternion).invert());
  euler.setFromQuaternion(quaternion);
  const maxPitch = Math.max(MAX_PITCH, Math.abs(euler.x));
  euler.set(MathUtils.clamp(euler.x + pitch, -maxPitch, maxPitch), euler.y + yaw, 0);
  quaternion.setFromEuler(euler);
  if (pivot) position.applyQuaternion(quaternion).add(pivot);
}
