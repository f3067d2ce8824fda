import type { PlaceFilters, TagFilters, TagSearchFilters } from '#/data/schema';
import { containsPattern, searchTerm } from '../store/containsPattern';
import type { ListQuery, PageArguments } from '../store/list';
import type { PlaceRow } from '../store/rows';
import type { Resolvers } from './Context';
import { publicSpaces, spacesOf } from './spaces';

interface TagNode {
  id: string;
  name: string;
  uses: number;
}

/** Hashtags of public spaces that contain the text. They are ASCII, so lower() is enough. */
const tags = (text: string, order: string): ListQuery => ({
  columns: 't.*',
  from: 'tags t WHERE t.uses > 0 AND instr(t.id, lower(:text)) > 0',
  params: { text },
  order,
  id: 't.id',
  newestFirst: true,
});

export const discoveryResolvers: Resolvers = {
  Query: {
    getPlaces: (_: unknown, { filters }: { filters: PlaceFilters }, context) =>
      context.list<PlaceRow>(
        {
          columns: 't.*',
          from: 'places t WHERE t.name GLOB :pattern',
          params: { pattern: containsPattern(searchTerm(filters.text)) },
          order: 't.uses',
          id: 't.id',
          newestFirst: true,
        },
        filters,
      ),

    getPlace: (_: unknown, { id }: { id: string }, context) =>
      context.store.get('SELECT id, name FROM places WHERE id = :id', { id }) ??
      context.store.get(
        `SELECT placeID AS id, place ->> 'name' AS name FROM spaces
         WHERE placeID = :id AND deletedAt IS NULL AND creatorID = :viewer`,
        { id, viewer: context.viewer },
      ),

    // The exact match comes first: the app paginates the spaces of the first tag.
    searchTags: (_: unknown, { filters }: { filters: TagSearchFilters }, context) =>
      context.list<TagNode>(
        tags(searchTerm(filters.text), '((t.id = lower(:text)) * 1000000000 + t.uses)'),
        filters,
      ),

    suggestTags: (_: unknown, { filters }: { filters: TagFilters }, context) =>
      context.list<TagNode>(tags('', 't.uses'), filters),
  },

  Place: {
    spaces: ({ id }: PlaceRow, args: PageArguments, context) =>
      context.list(publicSpaces('s.placeID = :placeID', { placeID: id }), args),
  },

  Tag: {
    tagSpaces: ({ id, uses }: TagNode, args: PageArguments, context) =>
      context.list(spacesOf({ tag: id }, context.viewer), args, uses),
  },
};
