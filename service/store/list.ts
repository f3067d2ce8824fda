import { invalid } from '../errors';
import type { Params, Store } from './Store';

/** The query behind a paginated list. */
export interface ListQuery {
  columns: string;
  /** "table … WHERE condition" */
  from: string;
  params?: Params;
  /** The sort expression. Ties are broken by `id`. */
  order: string;
  id: string;
  newestFirst: boolean;
}

export interface PageArguments {
  first?: number | null;
  after?: string | null;
}

export interface Edge<T> {
  cursor: string;
  node: T;
}

export interface Page<T> {
  edges: Edge<T>[];
  hasNextPage: boolean;
}

const PAGE_SIZE = 20;
const MAX_PAGE_SIZE = 1000;

/**
 * Reads one page using keyset pagination: a cursor holds the sort key, so it stays valid when rows are
 * inserted or deleted. The app also builds its own all-digit cursors, which are zero-based offsets.
 */
export function readPage<T>(store: Store, query: ListQuery, args: PageArguments): Page<T> {
  const { columns, from, params = {}, order, id, newestFirst } = query;
  const after = args.after ?? '';
  const first = Math.min(args.first ?? PAGE_SIZE, MAX_PAGE_SIZE);
  if (first < 0) throw invalid('"first" must not be negative.');

  const direction = newestFirst ? 'DESC' : 'ASC';
  let where = '';
  const bindings: Params = { ...params, limit: first + 1, offset: 0 };
  if (/^\d{1,9}$/.test(after)) {
    bindings.offset = Number(after) + 1;
  } else if (after) {
    const [value, afterID] = readCursor(after);
    where = ` AND (${order}, ${id}) ${newestFirst ? '<' : '>'} (:afterValue, :afterID)`;
    bindings.afterValue = value;
    bindings.afterID = afterID;
  }
  const rows = store.all<T & { cursorValue: string | number; cursorID: string }>(
    `SELECT ${order} AS cursorValue, ${id} AS cursorID, ${columns} FROM ${from}${where}
     ORDER BY ${order} ${direction}, ${id} ${direction} LIMIT :limit OFFSET :offset`,
    bindings,
  );
  const hasNextPage = rows.length > first;
  if (hasNextPage) rows.pop();
  return {
    edges: rows.map((node) => ({ cursor: makeCursor(node.cursorValue, node.cursorID), node })),
    hasNextPage,
  };
}

export function countAll(store: Store, { from, params }: ListQuery): number {
  return store.get<{ count: number }>(`SELECT count(*) AS count FROM ${from}`, params)?.count ?? 0;
}

const makeCursor = (value: string | number, id: string): string =>
  Buffer.from(JSON.stringify([value, id])).toString('base64url');

function readCursor(cursor: string): [string | number, string] {
  try {
    const [value, id] = JSON.parse(Buffer.from(cursor, 'base64url').toString());
    if ((typeof value === 'string' || typeof value === 'number') && typeof id === 'string') {
      return [value, id];
    }
  } catch {
    // Falls through to the error below.
  }
  throw invalid('Invalid cursor.');
}
