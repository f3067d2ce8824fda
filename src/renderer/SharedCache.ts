interface Entry<T> {
  value: Promise<T>;
  users: number;
}

/** A reference-counted cache. Unused entries stay until `evictUnused`. */
export class SharedCache<T> {
  private readonly entries = new Map<string, Entry<T>>();

  constructor(
    private readonly load: (key: string) => Promise<T>,
    private readonly dispose: (value: T) => void,
  ) {}

  /** Concurrent callers share a failure; a later call retries. */
  take(key: string): Promise<T> {
    const entry = this.entry(key);
    entry.users++;
    return entry.value;
  }

  release(key: string): void {
    const entry = this.entries.get(key);
    if (entry) entry.users--;
  }

  /** Preloads an entry. */
  prepare(key: string): Promise<T> {
    return this.entry(key).value;
  }

  /** Disposes of unused entries: all, or those whose key matches the predicate. */
  dropUnused(test: (key: string) => boolean = () => true): void {
    for (const [key, entry] of this.entries) {
      if (entry.users > 0 || !test(key)) continue;
      this.entries.delete(key);
      entry.value.then(this.dispose, () => {});
    }
  }

  private entry(key: string): Entry<T> {
    let entry = this.entries.get(key);
    if (!entry) {
      const made: Entry<T> = { value: this.load(key), users: 0 };
      entry = made;
      this.entries.set(key, made);
      made.value.catch(() => {
        if (this.entries.get(key) === made) this.entries.delete(key);
      });
    }
    return entry;
  }
}
