/** Remotely configured settings. */
export interface RemoteConfig {
  setDefaults(defaults: Record<string, boolean | string>): Promise<void>;
  /** Skips the request if the cached values are younger than `expirySeconds`. */
  fetch(expirySeconds: number): Promise<void>;
  /** Applies the fetched values. */
  activate(): Promise<void>;
  /** Values as strings; "" when unset. */
  getValues(keys: readonly string[]): Promise<Record<string, string>>;
}
