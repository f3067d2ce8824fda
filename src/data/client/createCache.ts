import {
  type Cache,
  type FieldMergeFunction,
  InMemoryCache,
  isReference,
  type StoreObject,
} from '@apollo/client';
import { possibleTypes } from './GraphQLPossibleTypes';

const PAGE_MODE = Symbol('page mode');

/** "new": edges to records that the list holds already are left out. */
export type PageMode = 'new' | 'all';

/**
 * Given as `extensions` to a write, puts the written edges behind those that the cache holds. Rewriting the
 * whole list instead would cost as much as all its pages together.
 */
export const appendingPage = (mode: PageMode): Record<string, unknown> => ({ [PAGE_MODE]: mode });

type StoredList = StoreObject & { edges?: readonly (StoreObject & { node?: unknown })[] };

const idOf = ({ node }: StoreObject & { node?: unknown }) => (isReference(node) ? node.__ref : undefined);

/**
 * Lists have no id of their own. Two documents that select different parts of one list (its total here, its
 * edges there) complete each other; without this the later would wipe out what the earlier brought.
 */
const mergeList: FieldMergeFunction<StoredList, StoredList> = (
  held,
  incoming,
  { extensions, mergeObjects },
) => {
  if (!held) return incoming;
  const merged = mergeObjects(held, incoming);
  const mode = (extensions as { [PAGE_MODE]?: PageMode } | undefined)?.[PAGE_MODE];
  if (!mode || !held.edges || !incoming.edges) return merged;

  // Records without an id are previews inside of the page, not a part of the list.
  const ids = incoming.edges.map(idOf);
  if (ids.includes(undefined)) return merged;
  const known = new Set(mode === 'new' ? held.edges.map(idOf) : []);
  return {
    ...merged,
    edges: [...held.edges, ...incoming.edges.filter((_, index) => !known.has(ids[index]))],
  };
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

/**
 * Before the client shows a change it reads the whole query once more, without the replies that are only
 * expected, to tell whether it may ask the service for what is missing. Where nothing is missing the answer does
 * not matter, and the first reading serves: a second one of a long list would hold back a like for a moment.
 */
class RecordCache extends InMemoryCache {
  // The result is typed by the inherited forms of this method.
  override diff(options: Cache.DiffOptions): never {
    if (!options.optimistic && !options.id) {
      const shown = super.diff({ ...options, optimistic: true });
      if (shown.complete) return shown as never;
    }
    return super.diff(options) as never;
  }
}

/** An empty cache. It holds each record once, under its type and id. */
export const createCache = (): InMemoryCache =>
  new RecordCache({
    possibleTypes,
    typePolicies: { ...policies(PAGED_LISTS, mergeList), ...policies(OTHERS_WITHOUT_ID, true) },
  });
