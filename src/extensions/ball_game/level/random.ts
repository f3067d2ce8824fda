/** Returns a uniform number in [0, 1). */
export type Random = () => number;

/** Returns an integer from `low` up to but not including `high`. */
export function randomInt(random: Random, low: number, high: number): number {
  return low + Math.floor(random() * (high - low));
}

/** Returns one item of a non-empty array. */
export function randomItem<T>(random: Random, items: readonly T[]): T {
  return items[randomInt(random, 0, items.length)] as T;
}
