import { afterEach } from 'vitest';

const restores: Array<() => void> = [];

/**
 * Puts a double in the place of a facility, or of some of its operations, until the test ends.
 * Every facility is one plain object, so everyone who imported it sees the double.
 */
export function replace<T extends object>(facility: T, double: Partial<T>): void {
  const before = { ...facility };
  restores.push(() => Object.assign(facility, before));
  Object.assign(facility, double);
}

afterEach(() => {
  for (const restore of restores.splice(0).reverse()) restore();
});
