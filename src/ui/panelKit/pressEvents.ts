/**
 * A press in the normalized coordinates of a surface, usually the 3D view: -1 to 1, left to right and bottom to top.
 */
export interface PressReleaseEvent {
  getNormalizedX(width: number): number;
  getNormalizedY(height: number): number;
}

export interface PressMoveEvent extends PressReleaseEvent {
  /** Movement since the last event, in the same units. */
  getNormalizedDeltaX(width: number): number;
  getNormalizedDeltaY(height: number): number;
}

export const releaseEvent = (x: number, y: number): PressReleaseEvent => ({
  getNormalizedX: (width) => (2 * x) / width - 1,
  getNormalizedY: (height) => 1 - (2 * y) / height,
});

export const moveEvent = (x: number, y: number, dx: number, dy: number): PressMoveEvent => ({
  ...releaseEvent(x, y),
  getNormalizedDeltaX: (width) => (2 * dx) / width,
  getNormalizedDeltaY: (height) => (-2 * dy) / height,
});
