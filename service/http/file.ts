/*
 * Turns a path into a response that streams the file from disk. It first makes sure that the path
 * is a regular file, then answers 304 if the client's copy is current, and otherwise lets the
 * Range header choose the bytes to read.
 */
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { contentType } from './contentTypes';
import { HttpError } from './HttpError';
import type { HttpResponse } from './HttpResponse';

/** Serves a file, with the range requests that video seeking needs. */
export async function file(
  request: IncomingMessage,
  path: string,
  type = contentType(path),
): Promise<HttpResponse> {
  const stats = await stat(path).catch(() => undefined);
  if (!stats?.isFile()) throw new HttpError(404, 'There is no such file.');
  // Built from time and size, so the file need not be read to compare versions.
  const etag = `"${stats.mtimeMs.toString(36)}-${stats.size.toString(36)}"`;
  const headers: Record<string, string | number> = {
    'Content-Type': type,
    // Never let a browser treat an upload as HTML.
    'X-Content-Type-Options': 'nosniff',
    'Accept-Ranges': 'bytes',
    'Cache-Control': 'no-cache',
    ETag: etag,
  };
  if (request.headers['if-none-match'] === etag) return { status: 304, headers };

  const range = readRange(request.headers.range, stats.size);
  const [start, end] = range ?? [0, stats.size - 1];
  // An empty file gives [0, -1], so the length is 0 and no stream is opened.
  headers['Content-Length'] = end - start + 1;
  if (range) headers['Content-Range'] = `bytes ${start}-${end}/${stats.size}`;
  return {
    status: range ? 206 : 200,
    headers,
    body: stats.size === 0 ? '' : createReadStream(path, { start, end }),
  };
}

/** Returns the inclusive byte range, or undefined for the whole file. */
function readRange(header: string | undefined, size: number): [number, number] | undefined {
  // Other units and lists of several ranges do not match, so they get the whole file.
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!from && !to) return undefined;
  // For 2000 bytes, "bytes=-500" gives 1500 to 1999, "bytes=500-" gives 500 to 1999, and
  // "bytes=0-9999" is cut to 0 to 1999.
  const start = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  if (start > end) {
    throw new HttpError(416, 'The range is outside the file.', { 'Content-Range': `bytes */${size}` });
  }
  return [start, end];
}
