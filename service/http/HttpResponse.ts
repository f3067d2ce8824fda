/*
 * Describes a response as plain data and writes it out in one place. Handlers build an
 * HttpResponse, directly or with the small helpers, and send turns it into a header and a body.
 * Text and bytes are written whole with a computed length, while streams are piped.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';

export interface HttpResponse {
  status?: number;
  headers?: Record<string, string | number>;
  body?: string | Uint8Array | Readable;
  /** False omits the CORS headers that every response gets by default. */
  cors?: false;
}

export const json = (value: unknown, status = 200): HttpResponse => ({
  status,
  headers: { 'Content-Type': 'application/json; charset=utf-8' },
  body: JSON.stringify(value),
});

export const html = (body: string): HttpResponse => ({
  headers: { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store' },
  body,
});

export const text = (body: string, type = 'text/plain'): HttpResponse => ({
  headers: { 'Content-Type': `${type}; charset=utf-8` },
  body,
});

export async function send(
  request: IncomingMessage,
  response: ServerResponse,
  result: HttpResponse,
): Promise<void> {
  const { status = 200, headers = {}, body = '' } = result;
  if (typeof body === 'string' || body instanceof Uint8Array) {
    const length = typeof body === 'string' ? Buffer.byteLength(body) : body.byteLength;
    // Headers from the caller come last, so their Content-Length wins. A 304 gets no computed
    // length, because the 0 of its empty body would misstate the size of the resource.
    response.writeHead(status, status === 304 ? headers : { 'Content-Length': length, ...headers });
    response.end(request.method === 'HEAD' ? undefined : body);
    return;
  }
  response.writeHead(status, headers);
  if (request.method === 'HEAD') {
    // A file that is still being opened reports a failure even afterwards.
    body.once('error', () => {}).destroy();
    response.end();
    return;
  }
  // Rejects if either side fails, for example when the client disconnects, and destroys the body
  // stream so that its file is closed.
  await pipeline(body, response);
}
