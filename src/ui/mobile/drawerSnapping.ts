/** Offsets increase downwards, like screen coordinates. */
export interface SnapPositions {
  /** From the lowest on the screen to the highest. */
  topPositions?: readonly number[];
  /** Index of the resting position. */
  expandedState?: number;
  /** Distance from the touch to the top of the drawer. */
  draggableHeight?: number;
}

/** Tracks the drag 1:1, with resistance beyond the highest position. */
export function draggedOffset(start: number, dy: number, highest: number): number {
  const offset = start + dy;
  return offset < highest ? highest - Math.sqrt(highest - offset) : offset;
}

export const isUpward = (dy: number, velocity: number): boolean => velocity < 0 || (velocity === 0 && dy < 0);

/** Returns the snap position for a release at the given screen y coordinate. */
export function closestState(
  fingerY: number,
  upward: boolean,
  { topPositions, expandedState, draggableHeight }: SnapPositions,
): number {
  if (!topPositions || expandedState === undefined || draggableHeight === undefined) return 0;
  const last = topPositions.length - 1;
  const top = fingerY - draggableHeight;
  if (top < 0) return last;
  let nearest = 0;
  let minDistance = Number.POSITIVE_INFINITY;
  let position = 0;
  topPositions.forEach((candidate, index) => {
    const distance = Math.abs(candidate - top);
    if (distance >= minDistance) return;
    minDistance = distance;
    nearest = index;
    position = candidate;
  });
  const isBelow = top > position;
  if (upward) return isBelow || nearest === last ? nearest : nearest + 1;
  return isBelow && nearest > 0 ? nearest - 1 : nearest;
}
