import { PaintConstants } from './PaintConstants';
import type { SplineControlPoint } from './splineRecords';

/** A stroke in progress. Its last control point is the live end, which follows the pointer. */
export class Spline {
  /** Entry i is the instance of the segment from control point i to i + 1. */
  readonly instanceIDs: number[] = [];
  /** True once the thickness profile of the start cap is final. */
  updateStartThickness = false;

  constructor(
    readonly controlPoints: SplineControlPoint[],
    readonly coordinateSystem: string,
    readonly thickness: number = PaintConstants.THICKNESS,
  ) {}

  get endCapLength(): number {
    return PaintConstants.END_CAP_LENGTH * (this.thickness / PaintConstants.THICKNESS);
  }

  /** Negative indexes count from the end. */
  point(index: number): SplineControlPoint {
    return this.controlPoints[index < 0 ? this.controlPoints.length + index : index] as SplineControlPoint;
  }

  getLength(): number {
    return this.controlPoints.length ? this.point(-1).distance : 0;
  }
}
