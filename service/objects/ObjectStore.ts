import { randomUUID } from 'node:crypto';
import { createWriteStream, existsSync, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs';
import { mkdir, open, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { HttpFailure } from '../http/HttpFailure';

const PART = /^[\w-][\w.-]*$/;

/** Files by key, such as "video_upload/1234/video.mp4". A file is there as a whole or not at all. */
export class ObjectStore {
  private readonly incoming: string;

  constructor(private readonly folder: string) {
    this.incoming = join(folder, '.incoming');
    mkdirSync(this.incoming, { recursive: true });
  }

  /** Removes what a killed service left half-written. */
  tidy(): void {
    for (const name of readdirSync(this.incoming)) rmSync(join(this.incoming, name));
  }

  /** Where the file of a key is, or would be. */
  path(key: string): string {
    if (key.length > 300 || !key.split('/').every((part) => PART.test(part))) {
      throw new HttpFailure(400, 'This is not the key of a file.');
    }
    return join(this.folder, key);
  }

  has(key: string): boolean {
    return existsSync(this.path(key));
  }

  sizeOf(key: string): number {
    return statSync(this.path(key)).size;
  }

  async write(key: string, content: AsyncIterable<Uint8Array> | Uint8Array[]): Promise<void> {
    const path = this.path(key);
    const part = join(this.incoming, randomUUID());
    try {
      await pipeline(content, createWriteStream(part));
      const file = await open(part, 'r+');
      await file.sync();
      await file.close();
      await mkdir(dirname(path), { recursive: true });
      await rename(part, path);
    } catch (error) {
      await rm(part, { force: true });
      throw error;
    }
  }

  remove(key: string): void {
    rmSync(this.path(key), { recursive: true, force: true });
  }
}
