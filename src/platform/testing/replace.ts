const restores: Array<() => void> = [];

/**
 * Stubs a platform module, or some of its methods, until the test ends. Modules are plain objects, so all importers
 * see the stub.
 */
export function replace<T extends object>(target: T, stub: Partial<T>): void {
  const before = { ...target };
  restores.push(() => Object.assign(target, before));
  Object.assign(target, stub);
}

/** Undoes all replacements. The test setup calls it after each test. */
export function restoreReplaced(): void {
  for (const restore of restores.splice(0).reverse()) restore();
}
