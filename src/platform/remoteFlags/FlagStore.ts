/** The latest flag values and their listeners. */
export class FlagStore {
  private values = new Map<string, unknown>();
  private readonly listeners = new Map<string, Set<() => void>>();

  setAll(values: unknown): void {
    const before = this.values;
    this.values = new Map(Object.entries(values ?? {}));
    for (const [name, listeners] of this.listeners) {
      if (before.get(name) === this.values.get(name)) continue;
      for (const listener of listeners) listener();
    }
  }

  /** Also returns the default on a type mismatch. */
  read<T>(name: string, defaultValue: T): T {
    const value = this.values.get(name);
    return typeof value === typeof defaultValue ? (value as T) : defaultValue;
  }

  addListener(name: string, listener: () => void): void {
    const listeners = this.listeners.get(name);
    if (listeners) listeners.add(listener);
    else this.listeners.set(name, new Set([listener]));
  }

  removeListener(name: string, listener: () => void): void {
    this.listeners.get(name)?.delete(listener);
  }
}
