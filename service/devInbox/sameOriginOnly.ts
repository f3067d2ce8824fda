import { originOf } from '../http/originOf';
import { json } from '../http/Reply';
import type { Handler } from '../http/Router';

const HEADERS = {
  'Cache-Control': 'no-store',
  'Content-Security-Policy': "frame-ancestors 'self'",
  'Cross-Origin-Resource-Policy': 'same-origin',
};

/** Guards a route that exposes codes, tokens or switches: other pages cannot call, frame or read it. */
export const sameOriginOnly =
  (handler: Handler): Handler =>
  async (call) => {
    const { origin } = call.request.headers;
    const reply =
      origin && origin !== originOf(call.request)
        ? json({ message: 'Cross-origin requests are not allowed here.' }, 403)
        : await handler(call);
    return { ...reply, cors: false, headers: { ...reply.headers, ...HEADERS } };
  };
