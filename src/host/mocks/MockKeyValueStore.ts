/*
 * Keeps string values in a map for as long as the instance lives. Reading or deleting a missing
 * key rejects with `NoSuchKeyError`; setting an existing key replaces its value.
 */
import type { KeyValueStore } from '#/runtime';
import { NoSuchKeyError } from '#/runtime/errors/NoSuchKeyError';

/** An in-memory key-value store. */
export class MockKeyValueStore implements KeyValueStore {
  private readonly values = new Map<string, string>();

  async get(key: string): Promise<string> {
    this.assertHas(key);
    const value = this.values.get(key);
    // Narrows the type, as `get` on a map may return undefined.
    if (value === undefined) throw new Error(`kv store had undefined for key ${key}`);
    return value;
  }

  async set(key: string, value: string): Promise<void> {
    this.values.set(key, value);
  }

  async delete(key: string): Promise<void> {
    this.assertHas(key);
    this.values.delete(key);
  }

  private assertHas(key: string): void {
    if (!this.values.has(key)) throw new NoSuchKeyError(`kv store does not contain key ${key}`);
  }
}
