import { findByText } from '../store/findByText';
import type { Listing, PageArguments } from '../store/list';
import type { PlaceRow } from '../store/rows';
import { IS_PUBLIC } from '../store/spaces';
import type { Resolvers } from './Context';
import { publicSpaces } from './spaces';

type TextFilters = PageArguments & { text?: string | null };

interface TagNode {
  id: string;
  name: string;
  uses: number;
}

const PLACES = `(SELECT p.*, (SELECT count(*) FROM spaces s WHERE s.placeID = p.id AND ${IS_PUBLIC}) AS uses
  FROM places p) t`;
const TAGS = `(SELECT lower(tag) AS id, min(tag) AS name, count(*) AS uses
  FROM spaceTags JOIN spaces s ON s.id = spaceID WHERE ${IS_PUBLIC} GROUP BY tag) t`;

/** Hashtags that hold the text. They are made of plain letters. */
const tags = (text: string, order: string): Listing => ({
  columns: 't.*',
  from: `${TAGS} WHERE instr(t.id, lower(:text)) > 0`,
  params: { text },
  order,
  id: 't.id',
  newestFirst: true,
});

export const discoveryResolvers: Resolvers = {
  Query: {
    getPlaces: (_: unknown, { filters }: { filters: TextFilters }, context) =>
      context.list<PlaceRow>(
        {
          columns: 't.*',
          from: `${PLACES} WHERE t.uses > 0 AND t.id IN (SELECT value FROM json_each(:ids))`,
          params: { ids: findByText(context.store, 'places', ['name'], filters.text ?? '') },
          order: 't.uses',
          id: 't.id',
          newestFirst: true,
        },
        filters,
      ),

    getPlace: (_: unknown, { id }: { id: string }, context) =>
      context.store.get<PlaceRow>('SELECT * FROM places WHERE id = :id', { id }),

    // The exact match comes first: the app paginates the spaces of the first tag.
    searchTags: (_: unknown, { filters }: { filters: TextFilters }, context) =>
      context.list<TagNode>(
        tags(filters.text ?? '', '((t.id = lower(:text)) * 1000000000 + t.uses)'),
        filters,
      ),

    suggestTags: (_: unknown, { filters }: { filters: PageArguments }, context) =>
      context.list<TagNode>(tags('', 't.uses'), filters),
  },

  Place: {
    spaces: ({ id }: PlaceRow, args: PageArguments, context) =>
      context.list(publicSpaces('s.placeID = :placeID', { placeID: id }), args),
  },

  Tag: {
    tagSpaces: ({ id, uses }: TagNode, args: PageArguments, context) =>
      context.list(
        publicSpaces('s.id IN (SELECT spaceID FROM spaceTags WHERE tag = :tag)', { tag: id }),
        args,
        uses,
      ),
  },
};
