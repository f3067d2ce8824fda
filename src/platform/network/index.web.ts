import type { Network } from './types';

export const network: Network = {
  isConnected: async () => navigator.onLine,
  onChange(listener) {
    const notify = () => listener(navigator.onLine);
    addEventListener('online', notify);
    addEventListener('offline', notify);
    return () => {
      removeEventListener('online', notify);
      removeEventListener('offline', notify);
    };
  },
};
