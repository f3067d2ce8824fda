import { NoSuchKeyError } from '../../errors/NoSuchKeyError';
import type { KeyValueStore } from '../KeyValueStore';

/** An in-memory store whose writes a test can delay or fail. */
export class MemoryStore implements KeyValueStore {
  readonly values = new Map<string, string>();
  beforeSet: (key: string) => Promise<void> = async () => {};

  async get(key: string): Promise<string> {
    const value = this.values.get(key);
    if (value === undefined) throw new NoSuchKeyError(`No such key: ${key}`);
    return value;
  }

  async set(key: string, value: string): Promise<void> {
    await this.beforeSet(key);
    this.values.set(key, value);
  }

  async delete(key: string): Promise<void> {
    await this.get(key);
    this.values.delete(key);
  }
}
