import { CatmullRomCurve3 } from 'three';
import { nonNull, Vector3 } from '#/runtime';

const curveThrough = (points: readonly Vector3[]) =>
  points.length < 2 ? null : new CatmullRomCurve3([...points], false, 'chordal');

/** One clip of a trailer: its keyframes, and smooth curves through their positions and their targets. */
export class TrailerPath {
  readonly positions: Vector3[] = [];
  readonly targets: Vector3[] = [];

  private positionCurve: CatmullRomCurve3 | null = null;
  private targetCurve: CatmullRomCurve3 | null = null;
  private readonly position = new Vector3();
  private readonly target = new Vector3();

  addFrame(target: Vector3, position: Vector3): void {
    this.targets.push(target);
    this.positions.push(position);
  }

  deleteFrame(): void {
    this.targets.pop();
    this.positions.pop();
  }

  getNumFrames(): number {
    return this.positions.length;
  }

  getNumSegments(): number {
    return Math.max(this.positions.length - 1, 0);
  }

  /** Call after the keyframes change. A clip with fewer than two has no curves and cannot be sampled. */
  generateCurves(): void {
    this.positionCurve = curveThrough(this.positions);
    this.targetCurve = curveThrough(this.targets);
  }

  /** `u` runs from 0 to 1, and every segment takes an equal share of it. The result is reused by the next call. */
  getPositionPoint(u: number): Vector3 {
    return nonNull(this.positionCurve).getPoint(u, this.position);
  }

  getTargetPoint(u: number): Vector3 {
    return nonNull(this.targetCurve).getPoint(u, this.target);
  }
}
