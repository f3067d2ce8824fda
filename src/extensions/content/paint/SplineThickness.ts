import type { Spline } from './Spline';
import type { SplineControlPoint } from './splineRecords';

const isFull = ({ thick }: SplineControlPoint) => thick.x === 1 && thick.y === 1 && thick.z === 1;

/** Stores the profile of a segment in its first control point. Returns whether it has full thickness throughout. */
function updateSegment(spline: Spline, index: number, changed: Set<number>): boolean {
  const length = spline.getLength();
  const cap = Math.min(spline.endCapLength, length / 2);
  const { thick, midThickProgress: progress, distance: d0 } = spline.point(index);
  const d1 = spline.point(index + 1).distance;
  changed.add(index);

  const isInsideStartCap = d1 < cap;
  if (isInsideStartCap || length - d0 < cap) {
    const start = (isInsideStartCap ? d0 : length - d0) / cap;
    const end = (isInsideStartCap ? d1 : length - d1) / cap;
    thick.set(start, (start + end) / 2, end);
    progress.set(0.5, 0.5);
    return false;
  }

  const leavesStartCap = d0 < cap;
  const entersEndCap = length - d1 < cap;
  thick.set(leavesStartCap ? d0 / cap : 1, 1, entersEndCap ? (length - d1) / cap : 1);
  if (!leavesStartCap && !entersEndCap) {
    progress.set(0.5, 0.5);
    return true;
  }
  const rampEnd = (cap - d0) / (d1 - d0);
  const rampStart = (length - cap - d0) / (d1 - d0);
  progress.set(leavesStartCap ? rampEnd : rampStart, entersEndCap ? rampStart : rampEnd);
  return false;
}

/** Recomputes the thickness profile of the segments near both ends of a stroke and adds their indexes to `changed`. */
function updateSplineThicknesses(spline: Spline, changed: Set<number>): void {
  const segments = spline.controlPoints.length - 1;
  if (segments < 1 || spline.getLength() === 0) return;
  let reached = 0;
  if (!spline.updateStartThickness) {
    while (reached < segments && !updateSegment(spline, reached, changed)) reached++;
    spline.updateStartThickness = reached < segments;
  }
  for (let index = segments - 1; index > reached; index--) {
    // Several segments can leave the end cap in one frame, so one that only just became full does not end the walk.
    const wasFull = isFull(spline.point(index));
    if (updateSegment(spline, index, changed) && wasFull) break;
  }
}

export const SplineThickness = { updateSplineThicknesses };
