import { Zip as Archive, ZipDeflate } from 'fflate';
import { files } from '../files';
import type { Zip, ZipProgress } from './types';

const PIECE = 128 * 1024;
/** What is packed is written down in portions of at least this size. */
const PORTION = 1024 * 1024;
/** Packing goes on in the app's own thread, which gets a rest after each of these turns. */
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

async function pack(from: string, to: string, signal?: AbortSignal): Promise<void> {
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
    const portion = join(packed, waiting);
    packed = [];
    waiting = 0;
    await files.append(to, portion);
  };
  const entry = new ZipDeflate(from.slice(from.lastIndexOf('/') + 1), { level: 6 });
  archive.add(entry);

  await files.write(to, '');
  let done = 0;
  let began = Date.now();
  for await (const piece of piecesOf(from)) {
    if (signal?.aborted) throw new Error('The archive was given up.');
    entry.push(piece);
    done += piece.length;
    if (waiting >= PORTION) await save();
    if (Date.now() - began < TURN_MS) continue;
    for (const listener of listeners) listener({ progress: done / size, filePath: to });
    await new Promise((resolve) => setTimeout(resolve));
    began = Date.now();
  }
  entry.push(new Uint8Array(), true);
  archive.end();
  await save();
  for (const listener of listeners) listener({ progress: 1, filePath: to });
}

export const zip: Zip = {
  async zip(sourceFile, archivePath, signal) {
    try {
      await pack(sourceFile, archivePath, signal);
    } catch (error) {
      await files.remove(archivePath).catch(() => {});
      throw error;
    }
    return archivePath;
  },
  onProgress(listener) {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
