import { Readable } from 'node:stream';
import { setImmediate } from 'node:timers/promises';

const CHUNK_BYTES = 64 * 1024;

/** Streams bytes in small chunks, and lets other requests run between them. */
export function streamOf(bytes: Uint8Array): Readable {
  async function* chunks() {
    for (let offset = 0; offset < bytes.length; offset += CHUNK_BYTES) {
      if (offset > 0) await setImmediate();
      yield bytes.subarray(offset, offset + CHUNK_BYTES);
    }
  }
  return Readable.from(chunks());
}
