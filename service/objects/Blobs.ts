import { randomUUID } from 'node:crypto';
import { createReadStream, openSync } from 'node:fs';
import type { Readable } from 'node:stream';
import { forbidden } from '../errors';
import { streamOf } from '../http/streamOf';
import type { Store } from '../store/Store';
import type { ObjectStore } from './ObjectStore';

export type BlobKey = {
  layer: string;
  name: string;
  /** The signed-in user, for a key that names no space. Otherwise the space decides who may write. */
  ownerID: string | null;
};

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

  read(key: BlobKey): Readable | undefined {
    const row = this.store.get<{ value: Uint8Array; file: string | null }>(
      `SELECT value, file ${MATCH}`,
      key,
    );
    if (!row?.file) return row && streamOf(row.value);
    // Opened now, before a newer write can remove it.
    const path = this.objects.path(`${FOLDER}/${row.file}`);
    return createReadStream(path, { fd: openSync(path, 'r') });
  }

  write(key: BlobKey, value: Uint8Array): void {
    this.save(key, value, null);
  }

  async writeFile(key: BlobKey, chunks: AsyncIterable<Uint8Array>): Promise<void> {
    this.requireOwner(key);
    const file = randomUUID();
    this.incoming.add(file);
    try {
      await this.objects.write(`${FOLDER}/${file}`, chunks);
      this.save(key, Buffer.alloc(0), file);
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

  private save(key: BlobKey, value: Uint8Array, file: string | null): void {
    this.change(key, () =>
      this.store.run(
        `INSERT OR REPLACE INTO blobs (layer, name, ownerID, value, file)
         VALUES (:layer, :name, :ownerID, :value, :file)`,
        { ...key, value, file },
      ),
    );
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
