/** Persistent string key-value storage with one namespace for the app. */
export interface Store {
  get(key: string): Promise<string | undefined>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
  keys(): Promise<string[]>;
  /** Subscribes to changes of a key by other tabs of the browser. Returns an unsubscribe function. */
  onExternalChange(key: string, listener: () => void): () => void;
}
