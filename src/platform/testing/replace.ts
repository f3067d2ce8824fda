import { afterEach } from 'vitest';

const restores: Array<() => void> = [];

/**
 * Stubs a platform module, or some of its methods, until the test ends. Modules are plain objects, so all importers
 * see the stub.
 */
export function replace<T extends object>(facility: T, double: Partial<T>): void {
  const before = { ...facility };
  restores.push(() => Object.assign(facility, before));
  Object.assign(facility, double);
}

afterEach(() => {
  for (const restore of restores.splice(0).reverse()) restore();
});
