import type { IncomingMessage } from 'node:http';
import { HttpError } from './HttpError';

const MB = 1024 * 1024;

/** The memory budget shared by all request bodies being buffered. */
const MAX_BUFFERED_BYTES = 96 * MB;
/** Bodies up to this size do not count, so ordinary requests get through while large ones are rejected. */
const UNCOUNTED_BYTES = 64 * 1024;
const IDLE_TIMEOUT_MS = 60_000;
const MAX_JSON_DEPTH = 64;
const MANY_VALUES = 1000;

let bufferedBytes = 0;

/** Rewrites a body while it is read. The result must not be longer. */
export type BodyFilter = (chunks: AsyncIterable<Buffer>) => AsyncIterable<Buffer>;

/** The Content-Length of a request, or Infinity for a chunked body. */
export const declaredLength = ({ headers }: IncomingMessage): number =>
  Number(headers['content-length'] ?? Number.POSITIVE_INFINITY);

/** Buffers the body. Throws 503 when too many large bodies arrive at once. */
export async function readBody(request: IncomingMessage, limit = MB, filter?: BodyFilter): Promise<Buffer> {
  const { socket } = request;
  const chunks = readChunks(request, limit);
  const small: Buffer[] = [];
  let large: Buffer | undefined;
  let length = 0;
  try {
    for await (const chunk of filter?.(chunks) ?? chunks) {
      if (!large && length + chunk.length > UNCOUNTED_BYTES) {
        large = reserve(Math.min(declaredLength(request), limit));
        Buffer.concat(small).copy(large);
        // A stalled client must not keep its reservation forever.
        socket.setTimeout(IDLE_TIMEOUT_MS);
      }
      if (large) chunk.copy(large, length);
      else small.push(chunk);
      length += chunk.length;
    }
    return large?.subarray(0, length) ?? Buffer.concat(small);
  } finally {
    bufferedBytes -= large?.length ?? 0;
    if (large) socket.setTimeout(0);
  }
}

/** Reserves a whole body at once, so that it is rejected before it has used any memory, and never copied. */
function reserve(length: number): Buffer {
  if (bufferedBytes + length > MAX_BUFFERED_BYTES) {
    throw new HttpError(503, 'Too many large requests at once. Try again.', { 'Retry-After': '1' });
  }
  const buffer = Buffer.allocUnsafe(length);
  bufferedBytes += buffer.length;
  return buffer;
}

/** Streams the body. Throws 413 above the limit, leaving the connection open for the response. */
export async function* readChunks(request: IncomingMessage, limit: number): AsyncGenerator<Buffer> {
  const tooLong = new HttpError(413, `The body exceeds ${limit} bytes.`);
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
  // Only long strings may be that large.
  if (body.length > MB && hasManyValues(body)) {
    throw new HttpError(400, 'The body has too many values.');
  }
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

const [QUOTE, BACKSLASH, ...BEFORE_VALUE] = Buffer.from('"\\,[{');

/** Whether JSON has over 1,000 values, each of which takes far more memory and time than its few bytes. */
export function hasManyValues(json: Buffer): boolean {
  let values = 0;
  let isString = false;
  for (let index = 0; index < json.length; index++) {
    const character = json[index] ?? 0;
    if (character === QUOTE) isString = !isString;
    else if (isString) index += Number(character === BACKSLASH);
    else if (BEFORE_VALUE.includes(character) && ++values > MANY_VALUES) return true;
  }
  return false;
}

/** JSON.parse accepts any depth, but JSON.stringify overflows the stack. */
function isDeeperThan(value: unknown, depth: number): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return depth === 0 || Object.values(value).some((child) => isDeeperThan(child, depth - 1));
}

export const isRecord = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const stringOf = (value: unknown): string => (typeof value === 'string' ? value : '');
