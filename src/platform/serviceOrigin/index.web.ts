import type { ServiceOrigin } from './types';

// The service hands out the web app itself. Outside a page there is only the local one.
export const serviceOrigin: ServiceOrigin = {
  url: (globalThis as { location?: Location }).location?.origin ?? 'http://localhost:8080',
};
