import type { IncomingMessage } from 'node:http';
import { HttpFailure } from './HttpFailure';

const MB = 1024 * 1024;

export async function readBody(request: IncomingMessage, limit = MB): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of readChunks(request, limit)) chunks.push(chunk);
  return chunks.length === 1 && chunks[0] ? chunks[0] : Buffer.concat(chunks);
}

/** The body as it arrives. One that is too long is refused, but its connection stays open for the answer. */
export async function* readChunks(request: IncomingMessage, limit: number): AsyncGenerator<Buffer> {
  const tooLong = new HttpFailure(413, `The body may hold ${Math.round(limit / MB)} MB at most.`);
  if (Number(request.headers['content-length'] ?? 0) > limit) throw tooLong;
  let length = 0;
  for await (const chunk of request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    length += chunk.length;
    if (length > limit) throw tooLong;
    yield chunk;
  }
}

export type Json = Record<string, unknown>;

/** The body's JSON object; whoever reads its fields checks what they are. */
export async function readJson(request: IncomingMessage, limit?: number): Promise<Json> {
  const body = await readBody(request, limit);
  let value: unknown;
  try {
    value = JSON.parse(body.toString());
  } catch {
    throw new HttpFailure(400, 'The body is not valid JSON.');
  }
  if (!isRecord(value)) throw new HttpFailure(400, 'The body must be a JSON object.');
  return value;
}

export const isRecord = (value: unknown): value is Json =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
