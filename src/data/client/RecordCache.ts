import { type Cache, InMemoryCache } from '@apollo/client';

const PIECE = 32;

export type Pieces<T> = readonly (readonly T[])[];

const isInPieces = <T>(items: readonly T[] | Pieces<T>): items is Pieces<T> => Array.isArray(items[0]);

export const piecesOf = <T>(items: readonly T[] | Pieces<T>): Pieces<T> =>
  isInPieces(items) ? items : [items];

/**
 * How the cache holds a long list: in pieces, which it hands out as one. It remembers what it has read of each
 * array, so after a change to one record only the piece that shows it is read again.
 */
export function inPieces<T>(items: readonly T[]): readonly T[] | Pieces<T> {
  if (items.length <= PIECE) return items;
  return Array.from({ length: Math.ceil(items.length / PIECE) }, (_, index) =>
    items.slice(index * PIECE, (index + 1) * PIECE),
  );
}

/** By what the cache gave: the same again gives the same, so that views stay as they are. */
const joined = new WeakMap<object, object>();

/** A result with its lists in one. What holds no list in pieces comes back as it is. */
function join<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  let whole: object | undefined = joined.get(value);
  if (!whole) {
    whole = value;
    if (Array.isArray(value)) {
      const items = value.map(join);
      if (isInPieces(value)) whole = items.flat();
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
   * Before the client shows a change it reads the whole query once more, without the replies that are only
   * expected, to tell whether it may ask the service for what is missing. Where nothing is missing the answer
   * does not matter, and the first reading serves: a second one of a long list would hold back a like.
   */
  override diff(options: Cache.DiffOptions): never {
    let diff = super.diff(options.id ? options : { ...options, optimistic: true });
    if (!diff.complete && !options.optimistic) diff = super.diff(options);
    const result = join(diff.result);
    return (result === diff.result ? diff : { ...diff, result }) as never;
  }
}
