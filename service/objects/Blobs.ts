import { randomUUID } from 'node:crypto';
import { createReadStream, openSync } from 'node:fs';
import type { Readable } from 'node:stream';
import { forbidden } from '../errors';
import { HttpError } from '../http/HttpError';
import { streamOf } from '../http/streamOf';
import type { Store } from '../store/Store';
import type { ObjectStore } from './ObjectStore';

export type BlobKey = {
  layer: string;
  name: string;
  /** The signed-in user, for a key that names no space. Otherwise the space decides who may write. */
  ownerID: string | null;
};

export interface StoredBlob {
  value: Readable;
  /** Changes with every write. */
  version: string;
}

/** The version of a blob that does not exist. */
export const NO_VERSION = '0';

const FOLDER = 'blobs';
const MATCH = 'FROM blobs WHERE layer = :layer AND name = :name';

/** Stored blobs. Large ones are files, because the database copies a value several times and blocks meanwhile. */
export class Blobs {
  /** Files that no row refers to yet. */
  private readonly incoming = new Set<string>();

  constructor(
    private readonly store: Store,
    private readonly objects: ObjectStore,
  ) {}

  read(key: BlobKey): StoredBlob | undefined {
    const row = this.store.get<{ value: Uint8Array; file: string | null; version: string }>(
      `SELECT value, file, version ${MATCH}`,
      key,
    );
    if (!row) return undefined;
    const { value, file, version } = row;
    if (!file) return { value: streamOf(value), version };
    // Opened now, before a newer write can remove it.
    const path = this.objects.path(`${FOLDER}/${file}`);
    return { value: createReadStream(path, { fd: openSync(path, 'r') }), version };
  }

  /** Returns the new version. With `base`, throws 412 unless that is the stored version. */
  write(key: BlobKey, value: Uint8Array, base?: string): string {
    return this.save(key, value, null, base);
  }

  /** Calls `confirm` when all is written. */
  async writeFile(
    key: BlobKey,
    chunks: AsyncIterable<Uint8Array>,
    confirm: () => void,
    base?: string,
  ): Promise<string> {
    this.requireOwner(key);
    const file = randomUUID();
    this.incoming.add(file);
    try {
      await this.objects.write(`${FOLDER}/${file}`, chunks, confirm);
      return this.save(key, Buffer.alloc(0), file, base);
    } catch (error) {
      this.objects.remove(`${FOLDER}/${file}`);
      throw error;
    } finally {
      this.incoming.delete(file);
    }
  }

  /** Returns whether the blob existed. */
  delete(key: BlobKey): boolean {
    return this.change(key, () => this.store.run(`DELETE ${MATCH}`, key)) > 0;
  }

  /** Removes the files left by a crash or a deleted account. */
  removeUnusedFiles(): void {
    const rows = this.store.all<{ file: string }>('SELECT file FROM blobs WHERE file IS NOT NULL');
    const used = new Set([...this.incoming, ...rows.map(({ file }) => file)]);
    for (const file of this.objects.list(FOLDER))
      if (!used.has(file)) this.objects.remove(`${FOLDER}/${file}`);
  }

  private save(key: BlobKey, value: Uint8Array, file: string | null, base?: string): string {
    const stored = this.store.get<{ version: string }>(`SELECT version ${MATCH}`, key)?.version;
    if (base !== undefined && base !== (stored ?? NO_VERSION)) {
      throw new HttpError(412, 'The blob has changed since it was read.');
    }
    const version = randomUUID();
    this.change(key, () =>
      this.store.run(
        `INSERT OR REPLACE INTO blobs (layer, name, ownerID, version, value, file)
         VALUES (:layer, :name, :ownerID, :version, :value, :file)`,
        { ...key, version, value, file },
      ),
    );
    return version;
  }

  /** Runs a statement that replaces or deletes the row, then removes the row's former file. */
  private change(key: BlobKey, run: () => number): number {
    this.requireOwner(key);
    const file = this.store.get<{ file: string | null }>(`SELECT file ${MATCH}`, key)?.file;
    const changes = run();
    if (file) this.objects.remove(`${FOLDER}/${file}`);
    return changes;
  }

  /** A key that names no space belongs to the user who first wrote it. */
  private requireOwner(key: BlobKey): void {
    if (this.store.get(`SELECT 1 ${MATCH} AND ownerID != :ownerID`, key)) {
      throw forbidden('This blob belongs to another user.');
    }
  }
}
