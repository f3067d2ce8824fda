import type { AttachmentKey } from '#/data/schema';
import { invalid } from '../errors';
import { anchorPreviews, attachmentPaths, findMap } from '../maps/maps';
import type { PageArguments } from '../store/list';
import type { Resolvers } from './Context';

export const mapResolvers: Resolvers = {
  Query: {
    getAttachment(_: unknown, { key }: { key?: AttachmentKey | null }, context) {
      const place = findMap(key?.id ?? null);
      const paths = place ? attachmentPaths(place) : {};
      const name = key?.name ?? '';
      if (!Object.hasOwn(paths, name)) throw invalid('attachment not found');
      return context.url(paths[name]);
    },
  },

  Map: {
    anchorPreviews({ id }: { id: string }, { first, after }: PageArguments, context) {
      const place = findMap(id);
      const all = place ? anchorPreviews(place) : [];
      const start = after ? Number(after) + 1 || 0 : 0;
      const end = start + (first ?? 20);
      return {
        edges: all.slice(start, end).map((preview, index) => ({
          cursor: String(start + index),
          node: { ...preview, preview: context.url(preview.preview) },
        })),
        pageInfo: { hasPreviousPage: start > 0, hasNextPage: end < all.length },
        totalCount: all.length,
      };
    },
  },
};
