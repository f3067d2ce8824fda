import { serviceOrigin } from '#/platform/serviceOrigin';

/** Scheme, host and port of the service: the build's setting, or else the default origin. No trailing slash. */
export const serviceUrl = (process.env.EXPO_PUBLIC_SERVICE_URL || serviceOrigin.url).replace(/\/+$/, '');
