export type V2 = readonly [number, number];
export type V3 = readonly [number, number, number];

/** The kit measures angles in degrees. */
export const radians = (degrees: number) => (degrees * Math.PI) / 180;
export const sin = (degrees: number) => Math.sin(radians(degrees));
export const cos = (degrees: number) => Math.cos(radians(degrees));

export const times = <T>(count: number, make: (index: number) => T): T[] =>
  Array.from({ length: count }, (_, index) => make(index));

/** Samples `make` at `steps` + 1 even positions from 0 to 1. */
export const along = <T>(steps: number, make: (t: number) => T): T[] =>
  times(steps + 1, (i) => make(i / steps));

/** Reads a list as a cycle, so any index is valid. */
export const cycle = <T>(list: readonly T[], index: number): T =>
  list[((index % list.length) + list.length) % list.length] as T;

/** One of `count` evenly spread directions. */
export function spherePoint(index: number, count: number): V3 {
  const y = 1 - (2 * index + 1) / count;
  const radius = Math.sqrt(1 - y * y);
  return [radius * sin(index * 137.508), y, radius * cos(index * 137.508)];
}

/** One of `count` evenly spread points on a level disc. */
export function discPoint(index: number, count: number, radius: number, y = 0): V3 {
  const distance = radius * Math.sqrt((index + 0.5) / count);
  return [distance * sin(index * 137.508), y, distance * cos(index * 137.508)];
}
