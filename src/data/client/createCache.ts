import { type FieldMergeFunction, type InMemoryCache, isReference, type StoreObject } from '@apollo/client';
import { possibleTypes } from './GraphQLPossibleTypes';
import { inPieces, type Pieces, piecesOf, RecordCache } from './RecordCache';

const PAGE_MODE = Symbol('page mode');

/** "new": edges to records that the list holds already are left out. */
export type PageMode = 'new' | 'all';

/**
 * Given as `extensions` to a write, puts the written edges behind those that the cache holds. Rewriting the
 * whole list instead would cost as much as all its pages together.
 */
export const appendingPage = (mode: PageMode): Record<string, unknown> => ({ [PAGE_MODE]: mode });

type StoredEdge = StoreObject & { node?: unknown };
type IncomingList = StoreObject & { edges?: readonly StoredEdge[] };
type StoredList = StoreObject & { edges?: readonly StoredEdge[] | Pieces<StoredEdge> };

const idOf = ({ node }: StoredEdge) => (isReference(node) ? node.__ref : undefined);

/**
 * Connections have no id. Merge documents that select different fields of one connection (total, edges), or the later
 * write would erase the earlier one.
 */
const mergeList: FieldMergeFunction<StoredList, IncomingList> = (
  held,
  incoming,
  { extensions, mergeObjects },
) => {
  const merged = held ? mergeObjects(held, incoming) : incoming;
  if (!incoming.edges) return merged;
  const mode = (extensions as { [PAGE_MODE]?: PageMode } | undefined)?.[PAGE_MODE];
  // Records without an id are previews inside of the page, not a part of the list.
  if (!mode || !held?.edges || incoming.edges.some((edge) => !idOf(edge))) {
    return { ...merged, edges: inPieces<StoredEdge>(incoming.edges) };
  }
  const pieces = piecesOf<StoredEdge>(held.edges);
  if (mode === 'all') return { ...merged, edges: [...pieces, incoming.edges] };
  const added = new Map(incoming.edges.map((edge) => [idOf(edge), edge]));
  for (const edge of pieces.flat()) added.delete(idOf(edge));
  return { ...merged, edges: [...pieces, [...added.values()]] };
};

const PAGED_LISTS = [
  'CommentConnection',
  'NotificationConnection',
  'PlaceConnection',
  'SpaceConnection',
  'TagConnection',
  'UserConnection',
];

const OTHERS_WITHOUT_ID = [
  'AnchorPreviewConnection',
  'LikeConnection',
  'PageInfo',
  'Place',
  'RegistrationCodeConnection',
  'SpatialNoteConnection',
  'SubscriptionConnection',
];

const policies = (types: string[], merge: FieldMergeFunction | true) =>
  Object.fromEntries(types.map((type) => [type, { merge }]));

/** An empty cache. It holds each record once, under its type and id. */
export const createCache = (): InMemoryCache =>
  new RecordCache({
    possibleTypes,
    typePolicies: { ...policies(PAGED_LISTS, mergeList), ...policies(OTHERS_WITHOUT_ID, true) },
  });
