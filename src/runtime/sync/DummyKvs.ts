import type { KeyValueStore } from './KeyValueStore';

/** Placeholder for layers without a store. Every operation rejects. */
export class DummyKvs implements KeyValueStore {
  async get(key: string): Promise<string> {
    throw new Error(`Dummy KVS cannot retrieve: ${key}`);
  }

  async set(key: string): Promise<void> {
    throw new Error(`Dummy KVS cannot set: ${key}`);
  }

  async delete(key: string): Promise<void> {
    throw new Error(`Dummy KVS cannot delete: ${key}`);
  }
}
