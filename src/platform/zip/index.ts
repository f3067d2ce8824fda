import { Emitter } from '../events/Emitter';
import { files } from '../files';
import { uuid } from '../uuid';
import type { Zip, ZipProgress } from './types';

const INPUT_CHUNK_SIZE = 128 * 1024;
/** Minimum size of a chunk of compressed output. */
const OUTPUT_CHUNK_SIZE = 1024 * 1024;
/** Compression runs on the JS thread and yields after each time slice. */
const TIME_SLICE_MS = 8;

const events = new Emitter<{ progress: [ZipProgress] }>();

async function* readChunks(path: string): AsyncGenerator<Uint8Array> {
  const reader = (await files.read(path)).stream().getReader();
  try {
    for (;;) {
      const { done, value } = await reader.read();
      if (done) return;
      for (let offset = 0; offset < value.length; offset += INPUT_CHUNK_SIZE)
        yield value.subarray(offset, offset + INPUT_CHUNK_SIZE);
    }
  } finally {
    reader.cancel().catch(() => {});
  }
}

function concat(chunks: readonly Uint8Array[], size: number): Uint8Array {
  const result = new Uint8Array(size);
  let offset = 0;
  for (const chunk of chunks) {
    result.set(chunk, offset);
    offset += chunk.length;
  }
  return result;
}

async function compress(from: string, to: string, filePath: string, signal?: AbortSignal): Promise<void> {
  const throwIfAborted = () => {
    if (signal?.aborted) throw new Error('Zipping was aborted');
  };
  // Required on first use: the module builds its tables as it loads, which would delay the app's start.
  const { Zip: Archive, ZipDeflate }: typeof import('fflate') = require('fflate');
  const size = await files.size(from);
  let compressed: Uint8Array[] = [];
  let bufferedBytes = 0;
  let failure: Error | null = null;
  const archive = new Archive((error, bytes) => {
    failure ??= error;
    if (!bytes) return;
    compressed.push(bytes);
    bufferedBytes += bytes.length;
  });
  const flush = async () => {
    if (failure) throw failure;
    throwIfAborted();
    const output = concat(compressed, bufferedBytes);
    compressed = [];
    bufferedBytes = 0;
    await files.append(to, output);
  };
  const entry = new ZipDeflate(from.slice(from.lastIndexOf('/') + 1), { level: 6 });
  archive.add(entry);

  throwIfAborted();
  await files.write(to, '');
  let done = 0;
  let sliceStart = Date.now();
  for await (const chunk of readChunks(from)) {
    throwIfAborted();
    entry.push(chunk);
    done += chunk.length;
    if (bufferedBytes >= OUTPUT_CHUNK_SIZE) await flush();
    if (Date.now() - sliceStart < TIME_SLICE_MS) continue;
    events.emit('progress', { progress: done / size, filePath });
    await new Promise((resolve) => setTimeout(resolve));
    sliceStart = Date.now();
  }
  entry.push(new Uint8Array(), true);
  archive.end();
  await flush();
  throwIfAborted();
  await files.move(to, filePath);
  events.emit('progress', { progress: 1, filePath });
}

export const zip: Zip = {
  async zip(sourceFile, archivePath, signal) {
    // An aborted call may linger, and must not touch the archive of the call that replaced it.
    const partial = `${archivePath}.${uuid.random()}.part`;
    try {
      await compress(sourceFile, partial, archivePath, signal);
    } catch (error) {
      await files.remove(partial).catch(() => {});
      throw error;
    }
    return archivePath;
  },
  onProgress: (listener) => events.on('progress', listener),
};
