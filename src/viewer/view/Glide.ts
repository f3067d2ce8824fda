import { Vector3 } from 'three';

/** Below this length and speed, a movement is over. */
const NOTHING = 1e-5;

const change = new Vector3();
const before = new Vector3();

/** Spreads movements over some frames without jerks, as a critically damped spring does. */
export class Glide {
  readonly remaining = new Vector3();
  private readonly speed = new Vector3();
  private smoothTime = 1;

  /** `smoothTime` is in seconds; after twice that, 9 % of a movement are left. */
  add(movement: Vector3, smoothTime: number): void {
    this.remaining.add(movement);
    this.smoothTime = smoothTime;
  }

  isOver(): boolean {
    return this.remaining.length() < NOTHING && this.speed.length() < NOTHING;
  }

  stop(): void {
    this.remaining.set(0, 0, 0);
    this.speed.set(0, 0, 0);
  }

  /** Returns the movement during a frame. */
  step(seconds: number): Vector3 {
    const { remaining, speed } = this;
    const frequency = 2 / this.smoothTime;
    const decay = Math.exp(-frequency * seconds);
    before.copy(remaining);
    change.copy(remaining).multiplyScalar(frequency).sub(speed);
    remaining.addScaledVector(change, seconds).multiplyScalar(decay);
    speed.addScaledVector(change, frequency * seconds).multiplyScalar(decay);
    return before.sub(remaining);
  }
}
