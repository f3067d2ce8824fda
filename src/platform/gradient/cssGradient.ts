import type { ColorValue } from 'react-native';
import type { Point } from './types';

/** Builds a CSS gradient. CSS gradient lines span the whole box, so the start and end points become stop offsets. */
export function cssGradient(
  colors: readonly ColorValue[],
  locations: readonly number[] | undefined,
  way: number | { start: Point; end: Point },
  { width, height }: { width: number; height: number },
): string {
  let [degrees, first, last] = [0, 0, 1];
  if (typeof way === 'number') {
    degrees = way;
  } else {
    const across = (way.end.x - way.start.x) * width;
    const down = (way.end.y - way.start.y) * height;
    const whole = Math.abs(across) * width + Math.abs(down) * height;
    const at = ({ x, y }: Point) => 0.5 + ((x - 0.5) * width * across + (y - 0.5) * height * down) / whole;
    degrees = 90 + (Math.atan2(down, across) * 180) / Math.PI;
    [first, last] = [at(way.start), at(way.end)];
  }
  const stops = colors.map((color, index) => {
    const location = locations?.[index] ?? index / (colors.length - 1);
    return `${String(color)} ${+((first + location * (last - first)) * 100).toFixed(2)}%`;
  });
  return `linear-gradient(${+degrees.toFixed(2)}deg, ${stops.join(', ')})`;
}
