import {
  type FieldMergeFunction,
  type InMemoryCache,
  isReference,
  type Reference,
  type StoreObject,
} from '@apollo/client';
import { possibleTypes } from './GraphQLPossibleTypes';
import { type Chunks, chunksOf, RecordCache, toChunks } from './RecordCache';

const PAGE_MODE = Symbol('page mode');

/** "new" skips edges whose nodes are already in the list. */
export type PageMode = 'new' | 'all';

/**
 * Pass as `extensions` of a write to append its edges to the cached ones. Rewriting the whole list would cost as much
 * as all its pages.
 */
export const appendingPage = (mode: PageMode): Record<string, unknown> => ({ [PAGE_MODE]: mode });

type StoredEdge = StoreObject & { node?: Reference };
type IncomingList = StoreObject & { edges?: readonly StoredEdge[]; totalCount?: number };
type StoredList = StoreObject & { edges?: readonly StoredEdge[] | Chunks<StoredEdge> };

const idOf = ({ node }: StoredEdge) => (isReference(node) ? node.__ref : undefined);

/**
 * Connections have no id. Merge documents that select different fields of one connection (total, edges), or the later
 * write would erase the earlier one.
 */
const mergeList: FieldMergeFunction<StoredList, IncomingList> = (
  existing,
  incoming,
  { extensions, mergeObjects, readField },
) => {
  const merged = existing ? mergeObjects(existing, incoming) : incoming;
  if (!incoming.edges) return merged;
  const mode = (extensions as { [PAGE_MODE]?: PageMode } | undefined)?.[PAGE_MODE];
  // Nodes without an id are previews embedded in the page, not list items.
  if (!mode || !existing?.edges || incoming.edges.some((edge) => !idOf(edge))) {
    return { ...merged, edges: toChunks<StoredEdge>(incoming.edges) };
  }
  const chunks = chunksOf<StoredEdge>(existing.edges);
  const cached = chunks.flat();
  const page = { ...merged };
  if (incoming.totalCount !== undefined) {
    // Deleted spaces stay in the list and in its total until a refetch, but the new page no longer counts them.
    const deleted = cached.filter(({ node }) => node && readField('deletedAt', node));
    page.totalCount = incoming.totalCount + deleted.length;
  }
  if (mode === 'all') return { ...page, edges: [...chunks, incoming.edges] };
  const added = new Map(incoming.edges.map((edge) => [idOf(edge), edge]));
  for (const edge of cached) added.delete(idOf(edge));
  return { ...page, edges: [...chunks, [...added.values()]] };
};

const PAGED_LISTS = [
  'CommentConnection',
  'NotificationConnection',
  'PlaceConnection',
  'SpaceConnection',
  'TagConnection',
  'UserConnection',
];

const OTHER_UNKEYED_TYPES = [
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
    typePolicies: {
      ...policies(PAGED_LISTS, mergeList),
      ...policies(OTHER_UNKEYED_TYPES, true),
      // A response always has the whole list, which may have become shorter.
      Space: { fields: { mentions: { merge: false } } },
      SpatialNote: { fields: { media: { merge: false } } },
    },
  });
