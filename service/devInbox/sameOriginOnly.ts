import { json } from '../http/HttpResponse';
import { originOf } from '../http/originOf';
import type { Handler } from '../http/Router';

const HEADERS = {
  'Cache-Control': 'no-store',
  'Content-Security-Policy': "frame-ancestors 'self'",
  'Cross-Origin-Resource-Policy': 'same-origin',
};

/** Guards a route that exposes codes, tokens or switches: other pages cannot call, frame or read it. */
export const sameOriginOnly =
  (handler: Handler): Handler =>
  async (context) => {
    const { origin } = context.request.headers;
    const response =
      origin && origin !== originOf(context.request)
        ? json({ message: 'Cross-origin requests are not allowed here.' }, 403)
        : await handler(context);
    return { ...response, cors: false, headers: { ...response.headers, ...HEADERS } };
  };
