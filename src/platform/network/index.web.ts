import type { Network } from './types';

export const network: Network = {
  isConnected: async () => navigator.onLine,
  onChange(listener) {
    const listen = () => listener(navigator.onLine);
    addEventListener('online', listen);
    addEventListener('offline', listen);
    return () => {
      removeEventListener('online', listen);
      removeEventListener('offline', listen);
    };
  },
};
