import type { IncomingMessage } from 'node:http';
import { HttpError } from './HttpError';

const MB = 1024 * 1024;

/** The most that all bodies being read may buffer together. */
const MAX_BUFFERED_BYTES = 96 * MB;
/** Bodies up to this size do not count, so ordinary requests get through while large ones are rejected. */
const UNCOUNTED_BYTES = 64 * 1024;
const IDLE_TIMEOUT_MS = 60_000;
const MAX_JSON_DEPTH = 64;

let bufferedBytes = 0;

/** Buffers the body. Throws 503 when too many large bodies arrive at once. */
export async function readBody(request: IncomingMessage, limit = MB): Promise<Buffer> {
  const { socket } = request;
  const chunks: Buffer[] = [];
  let length = 0;
  let counted = 0;
  try {
    for await (const chunk of readChunks(request, limit)) {
      chunks.push(chunk);
      length += chunk.length;
      if (length <= UNCOUNTED_BYTES) continue;
      // A stalled client must not hold its share forever.
      if (counted === 0) socket.setTimeout(IDLE_TIMEOUT_MS);
      bufferedBytes += length - counted;
      counted = length;
      if (bufferedBytes > MAX_BUFFERED_BYTES) {
        throw new HttpError(503, 'Too many large requests at once. Try again.', { 'Retry-After': '1' });
      }
    }
    return chunks.length === 1 && chunks[0] ? chunks[0] : Buffer.concat(chunks);
  } finally {
    bufferedBytes -= counted;
    if (counted > 0) socket.setTimeout(0);
  }
}

/** Streams the body. Throws 413 above the limit, leaving the connection open for the response. */
export async function* readChunks(request: IncomingMessage, limit: number): AsyncGenerator<Buffer> {
  const tooLong = new HttpError(413, `The body exceeds ${Math.round(limit / MB)} MB.`);
  if (Number(request.headers['content-length'] ?? 0) > limit) throw tooLong;
  let length = 0;
  for await (const chunk of request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    length += chunk.length;
    if (length > limit) throw tooLong;
    yield chunk;
  }
}

export type Json = Record<string, unknown>;

/** Parses the body as a JSON object. Callers validate its fields. */
export async function readJson(request: IncomingMessage, limit?: number): Promise<Json> {
  const body = await readBody(request, limit);
  let value: unknown;
  try {
    value = JSON.parse(body.toString());
  } catch {
    throw new HttpError(400, 'The body is not valid JSON.');
  }
  if (!isRecord(value)) throw new HttpError(400, 'The body must be a JSON object.');
  if (isDeeperThan(value, MAX_JSON_DEPTH)) throw new HttpError(400, 'The body is nested too deeply.');
  return value;
}

/** JSON.parse accepts any depth, but JSON.stringify overflows the stack. */
function isDeeperThan(value: unknown, depth: number): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return depth === 0 || Object.values(value).some((child) => isDeeperThan(child, depth - 1));
}

export const isRecord = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const stringOf = (value: unknown): string => (typeof value === 'string' ? value : '');
