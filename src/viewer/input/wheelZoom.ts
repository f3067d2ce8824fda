import { clamp } from '#/runtime';

/** Pixels per unit of `WheelEvent.deltaY`, by `deltaMode`. */
const WHEEL_UNITS = [1, 16, 400];
/** How much the view zooms per pixel. Wheels report less per notch on macOS. */
const WHEEL_SPEED = /Mac/.test(navigator.platform) ? 0.0051 : 0.0017;
/** A trackpad reports a pinch as a wheel with Control, in small steps. */
const TRACKPAD_PINCH = { factor: 10, max: 100 };

/** How far a wheel event zooms out, as the logarithm of the scale. */
export function wheelZoom({ deltaY, deltaMode, ctrlKey }: WheelEvent): number {
  const { factor, max } = TRACKPAD_PINCH;
  const pixels = deltaY * (WHEEL_UNITS[deltaMode] ?? 1);
  return (ctrlKey ? clamp(pixels * factor, -max, max) : pixels) * WHEEL_SPEED;
}
