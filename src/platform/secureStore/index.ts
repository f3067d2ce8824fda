import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';
import type { SecureStore } from './types';

export const secureStore: SecureStore = {
  isPersistent: true,
  get: async (key) => (await getItemAsync(key)) ?? undefined,
  set: (key, value) => setItemAsync(key, value),
  remove: (key) => deleteItemAsync(key),
};
