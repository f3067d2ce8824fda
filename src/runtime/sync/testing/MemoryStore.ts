import { NoSuchKeyError } from '../../errors/NoSuchKeyError';
import type { KeyValueStore } from '../KeyValueStore';

/** A store in memory. A test may hold its writes back or let them fail. */
export class MemoryStore implements KeyValueStore {
  readonly texts = new Map<string, string>();
  beforeSet: (key: string) => Promise<void> = async () => {};

  async get(key: string): Promise<string> {
    const text = this.texts.get(key);
    if (text === undefined) throw new NoSuchKeyError(`Nothing under ${key}`);
    return text;
  }

  async set(key: string, value: string): Promise<void> {
    await this.beforeSet(key);
    this.texts.set(key, value);
  }

  async delete(key: string): Promise<void> {
    await this.get(key);
    this.texts.delete(key);
  }
}
