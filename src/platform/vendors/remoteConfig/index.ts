import type { RemoteConfig } from './types';

let values: Record<string, boolean | string> = {};

// No outside service keeps settings yet: the defaults are in force.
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
