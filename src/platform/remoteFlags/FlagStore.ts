import { Emitter } from '../events/Emitter';
import { store } from '../store';

const STORED_FLAGS_KEY = 'REMOTE_FLAGS';

/** The latest flag values and their listeners. The values are stored, so that the next start has them at once. */
export class FlagStore {
  private values = new Map<string, unknown>();
  /** Each event is named after the flag that has changed. */
  private readonly emitter = new Emitter<Record<string, []>>();
  private readonly restored = this.restore();

  setAll(values: unknown): void {
    const before = this.values;
    this.values = new Map(Object.entries(values ?? {}));
    // Without storage, a start without a network has the defaults.
    store.set(STORED_FLAGS_KEY, JSON.stringify(values ?? {})).catch(() => {});
    for (const name of new Set([...before.keys(), ...this.values.keys()])) {
      if (before.get(name) !== this.values.get(name)) this.emitter.emit(name);
    }
  }

  /** Also resolves to the default on a type mismatch. */
  async read<T>(name: string, defaultValue: T): Promise<T> {
    await this.restored;
    const value = this.values.get(name);
    return typeof value === typeof defaultValue ? (value as T) : defaultValue;
  }

  addListener(name: string, listener: () => void): void {
    this.emitter.on(name, listener);
  }

  removeListener(name: string, listener: () => void): void {
    this.emitter.off(name, listener);
  }

  private async restore(): Promise<void> {
    try {
      const values = Object.entries(JSON.parse((await store.get(STORED_FLAGS_KEY)) ?? '{}'));
      if (!this.values.size) this.values = new Map(values);
    } catch {
      // Unreadable values are replaced by the next ones from the service.
    }
  }
}
