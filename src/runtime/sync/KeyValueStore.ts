/** Texts under text keys. A missing key rejects `get` and `delete` with a `NoSuchKeyError`, and with no other error. */
export interface KeyValueStore {
  get(key: string): Promise<string>;
  set(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}
