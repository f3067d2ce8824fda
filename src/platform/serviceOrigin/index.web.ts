import type { ServiceOrigin } from './types';

// Outside a page there is only the local service.
const webUrl = (globalThis as { location?: Location }).location?.origin ?? 'http://localhost:8080';
// The service serves the web app itself, except in development, where it has another port on the same host.
const port = process.env.EXPO_PUBLIC_SERVICE_PORT;

export const serviceOrigin: ServiceOrigin = {
  url: port ? webUrl.replace(/(:\d+)?$/, `:${port}`) : webUrl,
  webUrl,
};
