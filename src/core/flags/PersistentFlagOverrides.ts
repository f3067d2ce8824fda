/*
 * Keeps each override in the platform store as JSON under a prefixed key, so a value returns with
 * its type: `true` is stored as `true`, the text "true" with quotes.
 */
import { store } from '#/platform/store';
import type { FlagOverrides } from './FlagsManager';
import type { FlagValue } from './makeFlag';

/** Persists the local overrides, one entry per flag. */
export class PersistentFlagOverrides implements FlagOverrides {
  constructor(private readonly prefix: string) {}

  setValue(name: string, value: FlagValue): Promise<void> {
    return store.set(this.keyOf(name), JSON.stringify(value));
  }

  async getValue(name: string): Promise<unknown> {
    const json = await store.get(this.keyOf(name));
    // Malformed JSON rejects here, which `FlagsManager` logs and counts as unset.
    return json === undefined ? null : JSON.parse(json);
  }

  clearValue(name: string): Promise<void> {
    return store.remove(this.keyOf(name));
  }

  private keyOf(name: string): string {
    return `${this.prefix}-${name}`;
  }
}
