import { Readable } from 'node:stream';
import { setImmediate } from 'node:timers/promises';

const CHUNK_BYTES = 64 * 1024;

/** Streams bytes in small chunks, and lets other requests run between them. */
export function streamOf(bytes: Uint8Array): Readable {
  async function* chunks() {
    for (let at = 0; at < bytes.length; at += CHUNK_BYTES) {
      if (at > 0) await setImmediate();
      yield bytes.subarray(at, at + CHUNK_BYTES);
    }
  }
  return Readable.from(chunks());
}
