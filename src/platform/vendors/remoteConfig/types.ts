/** Settings that an outside service keeps for the app. */
export interface RemoteConfig {
  setDefaults(defaults: Record<string, boolean | string>): Promise<void>;
  /** What was fetched less than that many seconds ago is good enough. */
  fetch(expirySeconds: number): Promise<void>;
  /** Puts the fetched values in force. */
  activate(): Promise<void>;
  /** Values as strings; "" when unset. */
  getValues(keys: readonly string[]): Promise<Record<string, string>>;
}
