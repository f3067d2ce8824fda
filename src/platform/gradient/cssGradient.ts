import type { ColorValue } from 'react-native';
import type { Point } from './types';

/** Builds a CSS gradient. CSS gradient lines span the whole box, so the start and end points become stop offsets. */
export function cssGradient(
  colors: readonly ColorValue[],
  locations: readonly number[] | undefined,
  direction: number | { start: Point; end: Point },
  { width, height }: { width: number; height: number },
): string {
  let [degrees, first, last] = [0, 0, 1];
  if (typeof direction === 'number') {
    degrees = direction;
  } else {
    const dx = (direction.end.x - direction.start.x) * width;
    const dy = (direction.end.y - direction.start.y) * height;
    const length = Math.abs(dx) * width + Math.abs(dy) * height;
    const offsetOf = ({ x, y }: Point) => 0.5 + ((x - 0.5) * width * dx + (y - 0.5) * height * dy) / length;
    degrees = 90 + (Math.atan2(dy, dx) * 180) / Math.PI;
    [first, last] = [offsetOf(direction.start), offsetOf(direction.end)];
  }
  const stops = colors.map((color, index) => {
    const location = locations?.[index] ?? index / (colors.length - 1);
    return `${String(color)} ${+((first + location * (last - first)) * 100).toFixed(2)}%`;
  });
  return `linear-gradient(${+degrees.toFixed(2)}deg, ${stops.join(', ')})`;
}
