import { Euler, MathUtils, type PerspectiveCamera, Quaternion, Ray, Vector3 } from 'three';
import type { Surfaces } from './Surfaces';
import { touches } from './touches';

const SPEED = 1.5;
const TURN = 1.6;
/** Rotation in radians for a drag across the full window width. */
const DRAG_TURN = 1.9;
const STEEPEST = 1.45;
const EYES = 1.6;
const BODY = 0.35;
const HIGHEST_STEP = 0.45;
/** Rate at which movement accelerates and decays, per second. */
const EASE = 9;

const KEYS = new Map<string, [axis: 'forward' | 'right' | 'turn', amount: number]>([
  ['KeyW', ['forward', 1]],
  ['ArrowUp', ['forward', 1]],
  ['KeyS', ['forward', -1]],
  ['ArrowDown', ['forward', -1]],
  ['KeyA', ['right', -1]],
  ['KeyD', ['right', 1]],
  ['ArrowLeft', ['turn', 1]],
  ['ArrowRight', ['turn', -1]],
  ['KeyQ', ['turn', 1]],
  ['KeyE', ['turn', -1]],
]);

const UP = new Vector3(0, 1, 0);
const DOWN = new Vector3(0, -1, 0);
const TYPING = 'input, textarea, select, [contenteditable="true"]';
/** Device orientation is relative to the screen; the camera faces out of the back. */
const OUT_OF_THE_BACK = new Quaternion(-Math.SQRT1_2, 0, 0, Math.SQRT1_2);

/** First-person camera controls: rotate by drag, keys or device orientation; move by keys and wheel. */
export class Walker {
  readonly position = new Vector3(0, EYES, 0);
  private yaw = 0;
  private pitch = 0;
  private wantedYaw = 0;
  private wantedPitch = 0;
  private readonly speed = new Vector3();
  private readonly pushed = new Vector3();
  private readonly pressed = new Map<string, readonly [axis: 'forward' | 'right' | 'turn', amount: number]>();
  private readonly fingers = new Map<number, { x: number; y: number }>();
  /** Device orientation, once reported. */
  private held: Quaternion | undefined;
  private heldYaw = 0;
  private readonly ends = new AbortController();
  private surfaces: Surfaces | undefined;

  private readonly ray = new Ray();
  private readonly step = new Vector3();
  private readonly euler = new Euler(0, 0, 0, 'YXZ');
  private readonly turn = new Quaternion();

  /** `isCameraGesture`: whether a pointer event should move the camera. */
  constructor(
    private readonly mayGrab: (event: MouseEvent) => boolean,
    private readonly onSteer: () => void,
  ) {
    touches.moveCamera = true;
    const { signal } = this.ends;
    const listen = <K extends keyof WindowEventMap>(name: K, handle: (event: WindowEventMap[K]) => void) =>
      window.addEventListener(name, handle, { signal, capture: true, passive: true });
    listen('pointerdown', (event) => {
      if (!this.mayGrab(event)) return;
      this.fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
      askForOrientation();
    });
    listen('pointermove', (event) => this.drag(event));
    for (const end of ['pointerup', 'pointercancel'] as const) {
      listen(end, (event) => this.fingers.delete(event.pointerId));
    }
    listen('wheel', (event) => {
      if (this.mayGrab(event)) this.pushed.z -= MathUtils.clamp(event.deltaY, -60, 60) / 60;
    });
    listen('keydown', (event) => {
      const key = KEYS.get(event.code);
      const typing = event.target instanceof Element && event.target.closest(TYPING);
      if (!key || typing || event.ctrlKey || event.metaKey || event.altKey) return;
      this.pressed.set(event.code, key);
      this.onSteer();
    });
    listen('keyup', (event) => this.pressed.delete(event.code));
    listen('blur', () => this.pressed.clear());
    // The secondary button rotates the camera, so suppress its menu.
    window.addEventListener('contextmenu', (event) => this.mayGrab(event) && event.preventDefault(), {
      signal,
    });
    listen('deviceorientation', (event) => this.hold(event));
  }

  /** Without surfaces (real camera feed) the camera only rotates. */
  enter(surfaces: Surfaces | undefined, position: Vector3, target: Vector3): void {
    this.surfaces = surfaces;
    this.position.copy(position);
    this.speed.set(0, 0, 0);
    this.yaw = Math.atan2(position.x - target.x, position.z - target.z);
    this.pitch = Math.atan2(target.y - position.y, Math.hypot(target.x - position.x, target.z - position.z));
    this.wantedYaw = this.yaw;
    this.wantedPitch = this.pitch;
    this.held = undefined;
  }

  /** Advances by `delta` seconds and updates the camera. */
  update(delta: number, camera: PerspectiveCamera): void {
    if (this.surfaces) this.walk(delta, this.surfaces);
    const ease = 1 - Math.exp(-EASE * 2 * delta);
    this.yaw += (this.wantedYaw - this.yaw) * ease;
    this.pitch += (this.wantedPitch - this.pitch) * ease;
    if (this.held) {
      camera.quaternion.slerp(
        this.turn.setFromAxisAngle(UP, this.yaw - this.heldYaw).multiply(this.held),
        ease,
      );
    } else {
      camera.quaternion.setFromEuler(this.euler.set(this.pitch, this.yaw, 0));
    }
    camera.position.copy(this.position);
    camera.updateMatrixWorld(true);
  }

  dispose(): void {
    this.ends.abort();
  }

  private drag(event: PointerEvent): void {
    const finger = this.fingers.get(event.pointerId);
    if (!finger) return;
    const x = (event.clientX - finger.x) / window.innerWidth;
    const y = (event.clientY - finger.y) / window.innerWidth;
    finger.x = event.clientX;
    finger.y = event.clientY;
    if (!this.surfaces || !touches.moveCamera) return;
    this.onSteer();
    if (this.fingers.size > 1) {
      this.pushed.x -= x * 5;
      this.pushed.z += y * 5;
      return;
    }
    this.wantedYaw += x * DRAG_TURN;
    if (!this.held) this.wantedPitch = MathUtils.clamp(this.wantedPitch + y * DRAG_TURN, -STEEPEST, STEEPEST);
  }

  private hold({ alpha, beta, gamma }: DeviceOrientationEvent): void {
    // Desktop browsers have no sensors but still send one event with null values.
    if (alpha === null || beta === null || gamma === null) return;
    const { DEG2RAD } = MathUtils;
    const isFirst = !this.held;
    this.held ??= new Quaternion();
    this.held.setFromEuler(this.euler.set(beta * DEG2RAD, alpha * DEG2RAD, -gamma * DEG2RAD));
    this.held.multiply(OUT_OF_THE_BACK);
    const screenTurn = (window.screen.orientation?.angle ?? 0) * DEG2RAD;
    this.held.multiply(this.turn.setFromAxisAngle(this.step.set(0, 0, 1), -screenTurn));
    if (isFirst) this.heldYaw = this.euler.setFromQuaternion(this.held).y;
  }

  /** The camera's yaw, including device rotation. */
  private heading(): number {
    return this.held ? this.yaw - this.heldYaw + this.euler.setFromQuaternion(this.held).y : this.yaw;
  }

  private walk(delta: number, surfaces: Surfaces): void {
    const wanted = this.step.copy(this.pushed);
    this.pushed.multiplyScalar(Math.exp(-EASE * delta));
    for (const [axis, amount] of this.pressed.values()) {
      if (axis === 'turn') this.wantedYaw += amount * TURN * delta;
      else if (axis === 'forward') wanted.z += amount;
      else wanted.x += amount;
    }
    const length = wanted.length();
    if (length > 2) wanted.multiplyScalar(2 / length);
    const heading = this.heading();
    wanted.set(
      wanted.x * Math.cos(heading) - wanted.z * Math.sin(heading),
      0,
      -wanted.x * Math.sin(heading) - wanted.z * Math.cos(heading),
    );
    this.speed.lerp(wanted.multiplyScalar(SPEED), 1 - Math.exp(-EASE * delta));
    if (this.speed.lengthSq() < 1e-5) return;
    const move = this.step.copy(this.speed).multiplyScalar(delta);
    this.slideAlongWalls(move, surfaces);
    this.ray.origin.copy(this.position).add(move);
    this.ray.direction.copy(DOWN);
    const ground = surfaces.cast(this.ray, EYES + 3);
    // Stop at the edge of the ground and at steps that are too high.
    if (!ground || ground.point.y - (this.position.y - EYES) > HIGHEST_STEP) {
      this.speed.set(0, 0, 0);
      return;
    }
    this.position.add(move);
    this.position.y += (ground.point.y + EYES - this.position.y) * (1 - Math.exp(-EASE * delta));
  }

  private slideAlongWalls(move: Vector3, surfaces: Surfaces): void {
    for (const height of [0, -0.9]) {
      const length = move.length();
      if (length < 1e-6) return;
      this.ray.origin.copy(this.position);
      this.ray.origin.y += height;
      this.ray.direction.copy(move).divideScalar(length);
      const wall = surfaces.cast(this.ray, length + BODY);
      if (!wall) continue;
      wall.normal.setY(0).normalize();
      move.addScaledVector(wall.normal, -Math.min(0, move.dot(wall.normal)));
    }
  }
}

/** Some phones require permission for orientation events, requested from a user gesture. */
function askForOrientation(): void {
  const events = globalThis.DeviceOrientationEvent as unknown as
    | { requestPermission?: () => Promise<string> }
    | undefined;
  events?.requestPermission?.().catch(() => {});
}
