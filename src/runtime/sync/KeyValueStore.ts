/** String values under string keys. A missing key rejects `get` and `delete` with a `NoSuchKeyError`, and with no other error. */
export interface KeyValueStore {
  get(key: string): Promise<string>;
  set(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
  /** The user's token for the relay at `url`, which grants the same rights as the store. Empty if it must not get one. */
  getTokenFor?(url: string): Promise<string>;
}
