/** A press on a surface of the caller's, in practice the 3D view: -1 to 1 from left to right and from bottom to top. */
export interface PressReleaseEvent {
  getNormalizedX(width: number): number;
  getNormalizedY(height: number): number;
}

export interface PressMoveEvent extends PressReleaseEvent {
  /** How far the finger went since the last event, on the same scale. */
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
