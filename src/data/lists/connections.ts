import type { Connection, Edge } from '../types';

type List<T> = { edges?: Pick<Edge<T>, 'node'>[] } | null | undefined;

const NONE: never[] = [];
const nodes = new WeakMap<object, unknown[]>();

/** Returns the nodes of a connection. Memoized, so the array reference is stable. */
export function nodesOf<T>(list: List<T>): T[] {
  if (!list?.edges) return NONE;
  let held = nodes.get(list.edges);
  if (!held) {
    held = list.edges.map((edge) => edge.node);
    nodes.set(list.edges, held);
  }
  return held as T[];
}

const present = new WeakMap<object, unknown[]>();

/** Filters out deleted spaces, which stay in their lists until a refetch. */
export function withoutDeleted<T extends { deletedAt: string | null }>(spaces: T[]): T[] {
  let held = present.get(spaces);
  if (!held) {
    held = spaces.filter((space) => !space.deletedAt);
    present.set(spaces, held);
  }
  return held as T[];
}

export const lastCursor = (list: Pick<Connection<unknown>, 'edges'> | null | undefined): string =>
  list?.edges.at(-1)?.cursor ?? '';

export const hasNextPage = (list: Pick<Connection<unknown>, 'pageInfo'> | null | undefined): boolean =>
  list?.pageInfo?.hasNextPage ?? false;

/** The variables of the next page of a list that takes its cursor among the filters. */
export const afterInFilters = <Variables extends { filters?: object }>(
  cursor: string,
  variables: Variables,
): Variables => ({ ...variables, filters: { ...variables.filters, after: cursor } });

/** The same for a list that takes it beside them. */
export const afterOnTop = <Variables extends { after?: string }>(
  cursor: string,
  variables: Variables,
): Variables => ({ ...variables, after: cursor });

/** Pagination config for one list of a response. */
export const pagingThrough = <Data, Variables>(
  list: (held: Data) => Connection<unknown> | null | undefined,
  constructFetchMoreVariables: (cursor: string, variables: Variables, held: Data) => Variables,
) => ({
  getNextCursor: (held: Data) => lastCursor(list(held)),
  checkHasMoreData: (held: Data) => hasNextPage(list(held)),
  constructFetchMoreVariables,
});
