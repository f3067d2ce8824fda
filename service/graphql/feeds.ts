import type { SpaceFeedFilters } from '#/data/schema';
import type { FeedRanking } from '../store/FeedRanking';
import type { ListQuery } from '../store/list';
import { IS_PUBLIC, type SpaceNode, spaceColumns } from '../store/spaces';
import type { Context, Resolvers } from './Context';
import { publicSpaces } from './spaces';

/** Starts from the viewer's subscriptions, so the cost does not depend on the number of other spaces. */
const IS_FOLLOWED = `s.rowid IN (SELECT followed.rowid FROM subscriptions b
  JOIN spaces followed ON followed.id = b.objectID OR followed.creatorID = b.objectID
  WHERE b.creatorID = :viewer)`;

/** Most recently updated first. The app detects new content by comparing the first item. */
const newest = (condition: string): ListQuery => ({ ...publicSpaces(condition), order: 's.updatedAt' });

/** The popular feed, pinned to one ranking version so that pagination never repeats a space. */
function best(context: Context, ranking: FeedRanking, filters: SpaceFeedFilters) {
  const version = ranking.resolveVersion(filters.version);
  const query: ListQuery = {
    columns: spaceColumns,
    from: `feedRanks f CROSS JOIN spaces s ON s.id = f.spaceID WHERE f.version = :version AND ${IS_PUBLIC}`,
    params: { version },
    order: 'f.rank',
    id: 'f.spaceID',
    newestFirst: true,
  };
  return Object.assign(context.list<SpaceNode>(query, filters), {
    version: String(version),
    latestVersion: String(ranking.latestVersion),
  });
}

export const feedResolvers = (ranking: FeedRanking): Resolvers => ({
  Query: {
    getSpaceFeed(_: unknown, { filters }: { filters: SpaceFeedFilters }, context) {
      switch (filters.type) {
        case 'LATEST':
          return context.list<SpaceNode>(newest('1'), filters);
        case 'FOLLOWING':
          return context.list<SpaceNode>(newest(IS_FOLLOWED), filters);
        default:
          ranking.refreshIfStale();
          return best(context, ranking, filters);
      }
    },
  },
});
