import { randomUUID } from 'node:crypto';
import { createWriteStream, existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs';
import { mkdir, open, readdir, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { HttpError } from '../http/HttpError';

const KEY_SEGMENT = /^[\w-][\w.-]*$/;

/** Writes a file to the disk, which the system may put off for half a minute. */
async function syncFile(path: string, flags = 'r+'): Promise<void> {
  const file = await open(path, flags);
  try {
    await file.sync();
  } finally {
    await file.close();
  }
}

/** Writes the entries of a folder to the disk, which is impossible on Windows and in many shared folders. */
const syncFolder = (path: string): Promise<void> => syncFile(path, 'r').catch(() => {});

/** Stores files by key, such as "video_upload/1234/video.mp4". Writes are atomic, and survive a power cut. */
export class ObjectStore {
  private readonly incoming: string;

  constructor(private readonly folder: string) {
    this.incoming = join(folder, '.incoming');
    mkdirSync(this.incoming, { recursive: true });
  }

  /** Removes partial writes left by a crash. */
  removePartialWrites(): void {
    for (const name of readdirSync(this.incoming)) rmSync(join(this.incoming, name), { recursive: true });
  }

  /** Returns the file path for a key, whether or not the file exists. */
  path(key: string): string {
    if (key.length > 300 || !key.split('/').every((part) => KEY_SEGMENT.test(part))) {
      throw new HttpError(400, 'Invalid file key.');
    }
    return join(this.folder, key);
  }

  has(key: string): boolean {
    return existsSync(this.path(key));
  }

  /** Returns the names of the files under `prefix`, without hidden ones. */
  list(prefix: string): string[] {
    return this.has(prefix) ? readdirSync(this.path(prefix)).filter((name) => KEY_SEGMENT.test(name)) : [];
  }

  sizeOf(key: string): number {
    return statSync(this.path(key)).size;
  }

  /**
   * A body can take so long that its owner is gone in the end, and nobody would ever delete the file. `confirm` is
   * called when all is written, and throws if the file is no longer wanted.
   */
  async write(
    key: string,
    content: AsyncIterable<Uint8Array> | Uint8Array[],
    confirm?: () => void,
  ): Promise<void> {
    const path = this.path(key);
    const part = join(this.incoming, randomUUID());
    try {
      await pipeline(content, createWriteStream(part));
      await syncFile(part);
      confirm?.();
      mkdirSync(dirname(path), { recursive: true });
      renameSync(part, path);
      await this.syncFolders(dirname(path));
    } catch (error) {
      await rm(part, { force: true });
      throw error;
    }
  }

  /** Runs `build` in a scratch folder, then moves the named entries, in order, into the folder `prefix`. */
  async writeFolder(
    prefix: string,
    names: string[],
    build: (folder: string) => Promise<void>,
  ): Promise<void> {
    const scratch = join(this.incoming, randomUUID());
    try {
      await build(scratch);
      for (const entry of await readdir(scratch, { recursive: true, withFileTypes: true })) {
        const sync = entry.isDirectory() ? syncFolder : syncFile;
        await sync(join(entry.parentPath, entry.name));
      }
      const folder = this.path(prefix);
      await mkdir(folder, { recursive: true });
      for (const name of names) {
        this.remove(`${prefix}/${name}`);
        await rename(join(scratch, name), join(folder, name));
      }
      await this.syncFolders(folder);
    } finally {
      await rm(scratch, { recursive: true, force: true });
    }
  }

  remove(key: string): void {
    rmSync(this.path(key), { recursive: true, force: true });
  }

  /** Syncs a folder and those above it up to the data folder, since each may be new. */
  private async syncFolders(lowest: string): Promise<void> {
    const top = dirname(this.folder);
    for (let folder = lowest; folder !== top; folder = dirname(folder)) await syncFolder(folder);
    await syncFolder(top);
  }
}
