import type { IncomingMessage } from 'node:http';
import { HttpError } from './HttpError';

const MB = 1024 * 1024;

export async function readBody(request: IncomingMessage, limit = MB): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of readChunks(request, limit)) chunks.push(chunk);
  return chunks.length === 1 && chunks[0] ? chunks[0] : Buffer.concat(chunks);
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
  return value;
}

export const isRecord = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const stringOf = (value: unknown): string => (typeof value === 'string' ? value : '');
