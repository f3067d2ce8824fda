import { type PerspectiveCamera, Quaternion, Vector3 } from 'three';
import type { Tracking } from '../types';

const WARM_UP = 0.8;
/** Debounces state changes to avoid flicker. */
const PATIENCE = 0.35;
const FASTEST_TURN = 2.6;
const FASTEST_MOVE = 2.4;
const LEAST_VISIBILITY = 0.12;

const STATES: Readonly<Record<Tracking['reason'], Tracking>> = {
  none: { state: 'normal', reason: 'none' },
  initializing: { state: 'limited', reason: 'initializing' },
  excessiveMotion: { state: 'limited', reason: 'excessiveMotion' },
  insufficientFeatures: { state: 'limited', reason: 'insufficientFeatures' },
};

/** Estimates tracking quality from camera movement and visible surfaces. */
export class TrackingWatch {
  private told: Tracking | undefined;
  private pending: Tracking['reason'] = 'initializing';
  private pendingSince = 0;
  private turning = 0;
  private moving = 0;
  private readonly position = new Vector3();
  private readonly quaternion = new Quaternion();

  reset(): void {
    this.told = undefined;
  }

  /** Returns the new state when it has changed. */
  update(delta: number, time: number, camera: PerspectiveCamera, visibility: number): Tracking | undefined {
    if (delta > 0 && time > 0) {
      const ease = Math.min(1, delta * 6);
      this.turning += (this.quaternion.angleTo(camera.quaternion) / delta - this.turning) * ease;
      this.moving += (this.position.distanceTo(camera.position) / delta - this.moving) * ease;
    }
    this.position.copy(camera.position);
    this.quaternion.copy(camera.quaternion);

    const reason = this.judge(time, visibility);
    if (reason !== this.pending) {
      this.pending = reason;
      this.pendingSince = time;
    }
    if (this.told?.reason === reason || (this.told && time - this.pendingSince < PATIENCE)) return undefined;
    this.told = STATES[reason];
    return this.told;
  }

  private judge(time: number, visibility: number): Tracking['reason'] {
    if (time < WARM_UP) return 'initializing';
    if (this.turning > FASTEST_TURN || this.moving > FASTEST_MOVE) return 'excessiveMotion';
    return visibility < LEAST_VISIBILITY ? 'insufficientFeatures' : 'none';
  }
}
