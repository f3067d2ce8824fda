import { type Cache, InMemoryCache } from '@apollo/client';

type OptimisticUpdate = Parameters<InMemoryCache['recordOptimisticTransaction']>[0];

const CHUNK_SIZE = 32;

export type Chunks<T> = readonly (readonly T[])[];

const isChunked = <T>(items: readonly T[] | Chunks<T>): items is Chunks<T> => Array.isArray(items[0]);

export const chunksOf = <T>(items: readonly T[] | Chunks<T>): Chunks<T> =>
  isChunked(items) ? items : [items];

/**
 * Stores a long list in chunks that are joined on read. The cache memoizes reads per array, so a change to one record
 * re-reads only its chunk.
 */
export function toChunks<T>(items: readonly T[]): readonly T[] | Chunks<T> {
  if (items.length <= CHUNK_SIZE) return items;
  return Array.from({ length: Math.ceil(items.length / CHUNK_SIZE) }, (_, index) =>
    items.slice(index * CHUNK_SIZE, (index + 1) * CHUNK_SIZE),
  );
}

/** Memoized by cache result, so references stay stable and views do not re-render. */
const joined = new WeakMap<object, object>();

/** Joins the chunked lists of a result. Values without any are returned unchanged. */
function join<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  let result: object | undefined = joined.get(value);
  if (!result) {
    result = value;
    if (Array.isArray(value)) {
      const items = value.map(join);
      if (isChunked(value)) result = items.flat();
      else if (items.some((item, index) => item !== value[index])) result = items;
    } else {
      for (const [field, child] of Object.entries(value)) {
        const joinedChild = join(child);
        if (joinedChild !== child) result = { ...result, [field]: joinedChild };
      }
    }
    joined.set(value, result);
  }
  return result as T;
}

// Generic overrides return `never`; callers get their types from the base class signatures.
export class RecordCache extends InMemoryCache {
  /** The optimistic updates of the pending mutations, oldest first. */
  private readonly optimisticUpdates = new Map<string, OptimisticUpdate>();
  private isReapplying = false;

  override recordOptimisticTransaction(update: OptimisticUpdate, id: string): void {
    this.optimisticUpdates.set(id, update);
    super.recordOptimisticTransaction(update, id);
  }

  override removeOptimistic(id: string): void {
    this.optimisticUpdates.delete(id);
    super.removeOptimistic(id);
  }

  /** With `removeOptimistic`, this stores the response to a mutation. */
  override batch(options: Cache.BatchOptions<InMemoryCache, unknown>): never {
    const result = super.batch(options);
    if (options.removeOptimistic) {
      this.optimisticUpdates.delete(options.removeOptimistic);
      this.reapplyOptimisticUpdates();
    }
    return result as never;
  }

  /** An optimistic update copies the records that it changes, and the copies hide what has been written since. */
  reapplyOptimisticUpdates(): void {
    const updates = [...this.optimisticUpdates];
    if (updates.length === 0) return;
    this.isReapplying = true;
    try {
      // Newest first, since each removal applies the updates above it again.
      for (const [id] of [...updates].reverse()) super.removeOptimistic(id);
      for (const [id, update] of updates) super.recordOptimisticTransaction(update, id);
    } finally {
      this.isReapplying = false;
    }
    this.broadcastWatches();
  }

  /** Postponed while updates are applied again, since each broadcast re-reads the watched lists. */
  protected override broadcastWatches(...args: Parameters<InMemoryCache['broadcastWatches']>): void {
    if (!this.isReapplying) super.broadcastWatches(...args);
  }

  override read(options: Cache.ReadOptions): never {
    return join(super.read(options)) as never;
  }

  /**
   * Before broadcasting, Apollo re-reads the query without optimistic data to decide whether to fetch missing fields.
   * If nothing is missing, reuse the first read: re-reading a long list would delay a like.
   */
  override diff(options: Cache.DiffOptions): never {
    let diff = super.diff(options.id ? options : { ...options, optimistic: true });
    if (!diff.complete && !options.optimistic) diff = super.diff(options);
    const result = join(diff.result);
    return (result === diff.result ? diff : { ...diff, result }) as never;
  }
}
