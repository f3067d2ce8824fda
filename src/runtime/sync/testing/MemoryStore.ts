import { NoSuchKeyError } from '../../errors/NoSuchKeyError';
import type { KeyValueStore, VersionedValue } from '../KeyValueStore';

/** An in-memory store whose writes a test can delay or fail. */
export class MemoryStore implements KeyValueStore {
  readonly values = new Map<string, string>();
  private readonly versions = new Map<string, number>();
  beforeSet: (key: string) => Promise<void> = async () => {};

  async get(key: string): Promise<string> {
    const value = this.values.get(key);
    if (value === undefined) throw new NoSuchKeyError(`No such key: ${key}`);
    return value;
  }

  async set(key: string, value: string): Promise<void> {
    await this.beforeSet(key);
    this.write(key, value);
  }

  async read(key: string, known?: string): Promise<VersionedValue | null> {
    if (known === this.versionOf(key)) return null;
    const value = await this.get(key).catch((error: unknown) => {
      if (!(error instanceof NoSuchKeyError)) throw error;
      return undefined;
    });
    return { value, version: this.versionOf(key) };
  }

  async replace(key: string, value: string, base: string): Promise<string | null> {
    await this.beforeSet(key);
    if (this.versionOf(key) !== base) return null;
    this.write(key, value);
    return this.versionOf(key);
  }

  async delete(key: string): Promise<void> {
    await this.get(key);
    this.values.delete(key);
  }

  private versionOf(key: string): string {
    return `"${this.values.has(key) ? this.versions.get(key) : 0}"`;
  }

  private write(key: string, value: string): void {
    this.versions.set(key, (this.versions.get(key) ?? 0) + 1);
    this.values.set(key, value);
  }
}
