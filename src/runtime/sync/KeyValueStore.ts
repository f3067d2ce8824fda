/** String values under string keys. A missing key rejects `get` and `delete` with a `NoSuchKeyError`, and with no other error. */
export interface KeyValueStore {
  get(key: string): Promise<string>;
  set(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
  /**
   * Resolves to the user's token for the relay at `url`, which grants the same rights as the store. Empty if the
   * relay is not trusted.
   */
  getTokenFor?(url: string): Promise<string>;
}
