import type { Store } from './types';

/** Namespaces the app's keys within the origin. */
const PREFIX = 'plenoro/';

export const store: Store = {
  get: async (key) => localStorage.getItem(PREFIX + key) ?? undefined,
  set: async (key, value) => localStorage.setItem(PREFIX + key, value),
  remove: async (key) => localStorage.removeItem(PREFIX + key),
  keys: async () =>
    Object.keys(localStorage)
      .filter((key) => key.startsWith(PREFIX))
      .map((key) => key.slice(PREFIX.length)),
  onExternalChange(key, listener) {
    // Clearing the whole storage reports no key.
    const onStorage = (event: StorageEvent) => [PREFIX + key, null].includes(event.key) && listener();
    addEventListener('storage', onStorage);
    return () => removeEventListener('storage', onStorage);
  },
};
