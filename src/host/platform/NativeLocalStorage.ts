import { store } from '#/platform/store';
import type { DeviceStorage } from '#/runtime';

/** A layer's persistent key-value storage on the device. */
export class NativeLocalStorage implements DeviceStorage {
  async get(key: string): Promise<string> {
    const value = await store.get(key);
    if (value === undefined) throw new Error(`Key doesn't exist: ${key}`);
    return value;
  }

  set(key: string, value: string): Promise<void> {
    return store.set(key, value);
  }

  delete(key: string): Promise<void> {
    return store.remove(key);
  }
}
