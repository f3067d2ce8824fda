import 'fake-indexeddb/auto';

// Node has no localStorage, which the platform's store needs.
if (!('localStorage' in globalThis) || !globalThis.localStorage) {
  const held: Record<string, string> = {};
  const methods = {
    getItem: (key: string) => held[key] ?? null,
    setItem: (key: string, value: string) => {
      held[key] = String(value);
    },
    removeItem: (key: string) => {
      delete held[key];
    },
    clear: () => {
      for (const key of Object.keys(held)) delete held[key];
    },
  };
  const storage = new Proxy(held, {
    get: (_, key) => methods[key as keyof typeof methods] ?? held[key as string],
  });
  Object.defineProperty(globalThis, 'localStorage', { value: storage, configurable: true });
}
