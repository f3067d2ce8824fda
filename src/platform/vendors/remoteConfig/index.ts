import type { RemoteConfig } from './types';

let values: Record<string, boolean | string> = {};

// Stub: there is no remote config service yet, so the defaults apply.
export const remoteConfig: RemoteConfig = {
  async setDefaults(defaults) {
    values = { ...defaults };
  },
  async fetch() {},
  async activate() {},
  async getValues(keys) {
    return Object.fromEntries(keys.map((key) => [key, String(values[key] ?? '')]));
  },
};
