import { type PerspectiveCamera, Quaternion, Vector3 } from 'three';
import type { Tracking } from '../types';

const WARM_UP = 0.8;
/** Debounces state changes to avoid flicker. */
const DEBOUNCE = 0.35;
const MAX_ANGULAR_SPEED = 2.6;
const MAX_SPEED = 2.4;
const MIN_VISIBILITY = 0.12;

const STATES: Readonly<Record<Tracking['reason'], Tracking>> = {
  none: { state: 'normal', reason: 'none' },
  initializing: { state: 'limited', reason: 'initializing' },
  excessiveMotion: { state: 'limited', reason: 'excessiveMotion' },
  insufficientFeatures: { state: 'limited', reason: 'insufficientFeatures' },
};

/** Estimates tracking quality from camera movement and visible surfaces. */
export class TrackingMonitor {
  private reported: Tracking | undefined;
  private pending: Tracking['reason'] = 'initializing';
  private pendingSince = 0;
  private angularSpeed = 0;
  private speed = 0;
  private readonly position = new Vector3();
  private readonly quaternion = new Quaternion();

  reset(): void {
    this.reported = undefined;
  }

  /** Returns the new state when it has changed. */
  update(delta: number, time: number, camera: PerspectiveCamera, visibility: number): Tracking | undefined {
    if (delta > 0 && time > 0) {
      const ease = Math.min(1, delta * 6);
      this.angularSpeed += (this.quaternion.angleTo(camera.quaternion) / delta - this.angularSpeed) * ease;
      this.speed += (this.position.distanceTo(camera.position) / delta - this.speed) * ease;
    }
    this.position.copy(camera.position);
    this.quaternion.copy(camera.quaternion);

    const reason = this.classify(time, visibility);
    if (reason !== this.pending) {
      this.pending = reason;
      this.pendingSince = time;
    }
    if (this.reported?.reason === reason || (this.reported && time - this.pendingSince < DEBOUNCE))
      return undefined;
    this.reported = STATES[reason];
    return this.reported;
  }

  private classify(time: number, visibility: number): Tracking['reason'] {
    if (time < WARM_UP) return 'initializing';
    if (this.angularSpeed > MAX_ANGULAR_SPEED || this.speed > MAX_SPEED) return 'excessiveMotion';
    return visibility < MIN_VISIBILITY ? 'insufficientFeatures' : 'none';
  }
}
