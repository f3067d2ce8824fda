import { type FieldMergeFunction, type InMemoryCache, isReference, type StoreObject } from '@apollo/client';
import { possibleTypes } from './GraphQLPossibleTypes';
import { type Chunks, chunksOf, inChunks, RecordCache } from './RecordCache';

const PAGE_MODE = Symbol('page mode');

/** "new" skips edges whose nodes are already in the list. */
export type PageMode = 'new' | 'all';

/**
 * Pass as `extensions` of a write to append its edges to the cached ones. Rewriting the whole list would cost as much
 * as all its pages.
 */
export const appendingPage = (mode: PageMode): Record<string, unknown> => ({ [PAGE_MODE]: mode });

type StoredEdge = StoreObject & { node?: unknown };
type IncomingList = StoreObject & { edges?: readonly StoredEdge[] };
type StoredList = StoreObject & { edges?: readonly StoredEdge[] | Chunks<StoredEdge> };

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
    return { ...merged, edges: inChunks<StoredEdge>(incoming.edges) };
  }
  const chunks = chunksOf<StoredEdge>(held.edges);
  if (mode === 'all') return { ...merged, edges: [...chunks, incoming.edges] };
  const added = new Map(incoming.edges.map((edge) => [idOf(edge), edge]));
  for (const edge of chunks.flat()) added.delete(idOf(edge));
  return { ...merged, edges: [...chunks, [...added.values()]] };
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

/** Creates an empty cache, normalized by type and id. */
export const createCache = (): InMemoryCache =>
  new RecordCache({
    possibleTypes,
    typePolicies: { ...policies(PAGED_LISTS, mergeList), ...policies(OTHERS_WITHOUT_ID, true) },
  });
