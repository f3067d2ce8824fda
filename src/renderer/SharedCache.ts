interface Entry<T> {
  value: Promise<T>;
  refCount: number;
}

/** A reference-counted cache. Unused entries stay until `evictUnused`. */
export class SharedCache<T> {
  private readonly entries = new Map<string, Entry<T>>();

  constructor(
    private readonly load: (key: string) => Promise<T>,
    private readonly dispose: (value: T) => void,
  ) {}

  /** Concurrent callers share a failure; a later call retries. */
  acquire(key: string): Promise<T> {
    const entry = this.entry(key);
    entry.refCount++;
    return entry.value;
  }

  release(key: string): void {
    const entry = this.entries.get(key);
    if (entry) entry.refCount--;
  }

  /** Preloads an entry. */
  preload(key: string): Promise<T> {
    return this.entry(key).value;
  }

  /** Disposes of unused entries: all, or those whose key matches the predicate. */
  evictUnused(predicate: (key: string) => boolean = () => true): void {
    for (const [key, entry] of this.entries) {
      if (entry.refCount > 0 || !predicate(key)) continue;
      this.entries.delete(key);
      entry.value.then(this.dispose, () => {});
    }
  }

  private entry(key: string): Entry<T> {
    let entry = this.entries.get(key);
    if (!entry) {
      const created: Entry<T> = { value: this.load(key), refCount: 0 };
      entry = created;
      this.entries.set(key, created);
      created.value.catch(() => {
        if (this.entries.get(key) === created) this.entries.delete(key);
      });
    }
    return entry;
  }
}
