import { curate, latestVersion, resolveVersion } from '../store/feedVersions';
import type { Listing, PageArguments } from '../store/list';
import { IS_PUBLIC, type SpaceNode, spaceColumns } from '../store/spaces';
import type { Context, Resolvers } from './Context';
import { publicSpaces } from './spaces';

interface FeedFilters extends PageArguments {
  type?: 'BEST' | 'LATEST' | 'FOLLOWING' | null;
  version?: string | null;
}

const IS_FOLLOWED = `EXISTS (SELECT 1 FROM subscriptions
  WHERE creatorID = :viewer AND objectID IN (s.id, s.creatorID))`;

/** Most recently updated first. The app detects new content by comparing the first item. */
const newest = (condition: string): Listing => ({ ...publicSpaces(condition), order: 's.updatedAt' });

/** The popular feed, pinned to one ranking version so that pagination never repeats a space. */
function best(context: Context, filters: FeedFilters) {
  const version = resolveVersion(context.store, filters.version);
  const listing: Listing = {
    columns: spaceColumns,
    from: `feedVersions f JOIN spaces s ON s.id = f.spaceID WHERE f.version = :version AND ${IS_PUBLIC}`,
    params: { version },
    order: 'f.position',
    id: 's.id',
    newestFirst: false,
  };
  return Object.assign(context.list<SpaceNode>(listing, filters), {
    version: String(version),
    latestVersion: String(latestVersion(context.store)),
  });
}

export const feedResolvers: Resolvers = {
  Query: {
    getSpaceFeed(_: unknown, { filters }: { filters: FeedFilters }, context) {
      switch (filters.type) {
        case 'LATEST':
          return context.list<SpaceNode>(newest('1'), filters);
        case 'FOLLOWING':
          return context.list<SpaceNode>(newest(IS_FOLLOWED), filters);
        default:
          curate(context.store);
          return best(context, filters);
      }
    },
  },
};
