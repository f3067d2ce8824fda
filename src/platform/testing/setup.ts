import 'fake-indexeddb/auto';
import { afterAll, afterEach, vi } from 'vitest';
import { restoreReplaced } from './replace';

// Node.js has no localStorage, or one without methods (25), which the platform's store needs.
if (!globalThis.localStorage?.clear) {
  const items: Record<string, string> = {};
  const methods = {
    getItem: (key: string) => items[key] ?? null,
    setItem: (key: string, value: string) => {
      items[key] = String(value);
    },
    removeItem: (key: string) => {
      delete items[key];
    },
    clear: () => {
      for (const key of Object.keys(items)) delete items[key];
    },
  };
  const storage = new Proxy(items, {
    get: (_, key) => methods[key as keyof typeof methods] ?? items[key as string],
  });
  Object.defineProperty(globalThis, 'localStorage', { value: storage, configurable: true });
}

// Most test files share modules and globals, so each starts and ends with clean ones.
localStorage.clear();
afterEach(restoreReplaced);
afterAll(async () => {
  // The end of a file rejects its pending imports, and later files would get the same rejection.
  await vi.dynamicImportSettled();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});
