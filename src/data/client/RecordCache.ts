import { type Cache, InMemoryCache } from '@apollo/client';

const CHUNK = 32;

export type Chunks<T> = readonly (readonly T[])[];

const isInChunks = <T>(items: readonly T[] | Chunks<T>): items is Chunks<T> => Array.isArray(items[0]);

export const chunksOf = <T>(items: readonly T[] | Chunks<T>): Chunks<T> =>
  isInChunks(items) ? items : [items];

/**
 * Stores a long list in chunks that are joined on read. The cache memoizes reads per array, so a change to one record
 * re-reads only its chunk.
 */
export function inChunks<T>(items: readonly T[]): readonly T[] | Chunks<T> {
  if (items.length <= CHUNK) return items;
  return Array.from({ length: Math.ceil(items.length / CHUNK) }, (_, index) =>
    items.slice(index * CHUNK, (index + 1) * CHUNK),
  );
}

/** Memoized by cache result, so references stay stable and views do not re-render. */
const joined = new WeakMap<object, object>();

/** Joins the chunked lists of a result. Values without any are returned unchanged. */
function join<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  let whole: object | undefined = joined.get(value);
  if (!whole) {
    whole = value;
    if (Array.isArray(value)) {
      const items = value.map(join);
      if (isInChunks(value)) whole = items.flat();
      else if (items.some((item, index) => item !== value[index])) whole = items;
    } else {
      for (const [field, held] of Object.entries(value)) {
        const part = join(held);
        if (part !== held) whole = { ...whole, [field]: part };
      }
    }
    joined.set(value, whole);
  }
  return whole as T;
}

// Both results are typed by the inherited forms of the methods.
export class RecordCache extends InMemoryCache {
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
