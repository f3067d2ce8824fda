/** Encrypted storage for secrets. */
export interface SecureStore {
  /** False in a browser over plain HTTP, where secrets last as long as the page, and other tabs have their own. */
  readonly isPersistent: boolean;
  get(key: string): Promise<string | undefined>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
}
