import type { PageArguments } from '../store/list';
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

/** Places or hashtags whose name holds the text, the most used first. */
const named = (table: string, text: string, order: string) => ({
  columns: 't.*',
  from: `${table} WHERE t.uses > 0 AND instr(lower(t.name), lower(:text)) > 0`,
  params: { text },
  order,
  id: 't.id',
  newestFirst: true,
});

export const discoveryResolvers: Resolvers = {
  Query: {
    getPlaces: (_: unknown, { filters }: { filters: TextFilters }, context) =>
      context.list<PlaceRow>(named(PLACES, filters.text ?? '', 't.uses'), filters),

    getPlace: (_: unknown, { id }: { id: string }, context) =>
      context.store.get<PlaceRow>('SELECT * FROM places WHERE id = :id', { id }),

    // The tag that is exactly the text stands first: the app pages through the spaces of that one.
    searchTags: (_: unknown, { filters }: { filters: TextFilters }, context) =>
      context.list<TagNode>(
        named(TAGS, filters.text ?? '', '((t.id = lower(:text)) * 1000000000 + t.uses)'),
        filters,
      ),

    suggestTags: (_: unknown, { filters }: { filters: PageArguments }, context) =>
      context.list<TagNode>(named(TAGS, '', 't.uses'), filters),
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
