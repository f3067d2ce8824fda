/** Pixels per unit of `WheelEvent.deltaY`, by `deltaMode`. */
const WHEEL_UNITS = [1, 16, 400];

/** How far a wheel event scrolls down, in pixels. */
export const wheelPixels = ({ deltaY, deltaMode }: WheelEvent): number =>
  deltaY * (WHEEL_UNITS[deltaMode] ?? 1);
