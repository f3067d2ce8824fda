import { Zip as Archive, ZipDeflate } from 'fflate';
import { files } from '../files';
import { uuid } from '../uuid';
import type { Zip, ZipProgress } from './types';

const PIECE = 128 * 1024;
/** Minimum size of a chunk of compressed output. */
const PORTION = 1024 * 1024;
/** Compression runs on the JS thread and yields after each time slice. */
const TURN_MS = 8;

const listeners = new Set<(progress: ZipProgress) => void>();

async function* piecesOf(path: string): AsyncGenerator<Uint8Array> {
  const reader = (await files.read(path)).stream().getReader();
  try {
    for (;;) {
      const { done, value } = await reader.read();
      if (done) return;
      for (let at = 0; at < value.length; at += PIECE) yield value.subarray(at, at + PIECE);
    }
  } finally {
    reader.cancel().catch(() => {});
  }
}

function join(parts: readonly Uint8Array[], size: number): Uint8Array {
  const whole = new Uint8Array(size);
  let at = 0;
  for (const part of parts) {
    whole.set(part, at);
    at += part.length;
  }
  return whole;
}

async function pack(from: string, to: string, filePath: string, signal?: AbortSignal): Promise<void> {
  const throwIfAborted = () => {
    if (signal?.aborted) throw new Error('Zipping was aborted');
  };
  const size = await files.size(from);
  let packed: Uint8Array[] = [];
  let waiting = 0;
  let failure: Error | null = null;
  const archive = new Archive((error, bytes) => {
    failure ??= error;
    if (!bytes) return;
    packed.push(bytes);
    waiting += bytes.length;
  });
  const save = async () => {
    if (failure) throw failure;
    throwIfAborted();
    const portion = join(packed, waiting);
    packed = [];
    waiting = 0;
    await files.append(to, portion);
  };
  const entry = new ZipDeflate(from.slice(from.lastIndexOf('/') + 1), { level: 6 });
  archive.add(entry);

  throwIfAborted();
  await files.write(to, '');
  let done = 0;
  let began = Date.now();
  for await (const piece of piecesOf(from)) {
    throwIfAborted();
    entry.push(piece);
    done += piece.length;
    if (waiting >= PORTION) await save();
    if (Date.now() - began < TURN_MS) continue;
    for (const listener of listeners) listener({ progress: done / size, filePath });
    await new Promise((resolve) => setTimeout(resolve));
    began = Date.now();
  }
  entry.push(new Uint8Array(), true);
  archive.end();
  await save();
  throwIfAborted();
  await files.move(to, filePath);
  for (const listener of listeners) listener({ progress: 1, filePath });
}

export const zip: Zip = {
  async zip(sourceFile, archivePath, signal) {
    // An aborted call may linger, and must not touch the archive of the call that replaced it.
    const partial = `${archivePath}.${uuid.random()}.part`;
    try {
      await pack(sourceFile, partial, archivePath, signal);
    } catch (error) {
      await files.remove(partial).catch(() => {});
      throw error;
    }
    return archivePath;
  },
  onProgress(listener) {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
