export interface VersionedValue {
  /** Undefined if nothing is stored under the key. */
  value?: string;
  /** Undefined if the store does not keep versions. */
  version?: string;
}

/** String values under string keys. A missing key rejects `get` and `delete` with a `NoSuchKeyError`, and with no other error. */
export interface KeyValueStore {
  get(key: string): Promise<string>;
  set(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
  /** Reads a value with its version, also of a missing key. Resolves to null if `known` still is its version. */
  read?(key: string, known?: string): Promise<VersionedValue | null>;
  /** Stores a value only if `base` is the current version. Resolves to the new version, or to null if it is not. */
  replace?(key: string, value: string, base: string): Promise<string | null>;
  /**
   * Resolves to the user's token for the relay at `url`, which grants the same rights as the store. Empty if the
   * relay is not trusted.
   */
  getTokenFor?(url: string): Promise<string>;
}
