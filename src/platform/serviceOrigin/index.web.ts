import type { ServiceOrigin } from './types';

// The service also serves the web app. Outside a page, fall back to the local service.
export const serviceOrigin: ServiceOrigin = {
  url: (globalThis as { location?: Location }).location?.origin ?? 'http://localhost:8080',
};
