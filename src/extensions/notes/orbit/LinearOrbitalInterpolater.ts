import { clamp, Timer, Vector3 } from '#/runtime';
import { OrbitalTransform } from './OrbitalTransform';

const MAX_SECONDS = 0.7;

const fromDirection = new Vector3();
const toDirection = new Vector3();

/** Moves from one orbit to another in a time that grows with the distance and the turn. */
export class LinearOrbitalInterpolater {
  private readonly from = new OrbitalTransform();
  private readonly to = new OrbitalTransform();
  private readonly current = new OrbitalTransform();
  private readonly timer = new Timer(MAX_SECONDS);

  /** An animation of zero length still completes, in the next update. */
  animateToNewOrbit(to: OrbitalTransform, from: OrbitalTransform): void {
    this.from.copy(from);
    this.current.copy(from);
    this.to.copy(to);
    fromDirection.subVectors(from.target, from.eye).normalize();
    toDirection.subVectors(to.target, to.eye).normalize();
    const seconds = from.eye.distanceTo(to.eye) + 1 - fromDirection.dot(toDirection);
    this.timer.setTotalTime(Number.isFinite(seconds) ? clamp(seconds, 0, MAX_SECONDS) : MAX_SECONDS);
    this.timer.start();
  }

  update(seconds: number): void {
    if (!this.timer.isRunning()) return;
    this.timer.update(seconds);
    this.current.lerpBetween(this.from, this.to, this.timer.getProgress());
  }

  getCurrentOrbit(out: OrbitalTransform): OrbitalTransform {
    return out.copy(this.current);
  }

  setFromOrbit(orbit: OrbitalTransform): void {
    this.from.copy(orbit);
    this.update(0);
  }

  isRunning(): boolean {
    return this.timer.isRunning();
  }

  forceStop(): void {
    this.timer.forceStop();
  }

  onOrbitReached(listener: () => void): void {
    this.timer.addTimeUpEvent(listener);
  }
}
