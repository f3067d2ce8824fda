import type { TagFilters, TagSearchFilters } from '../schema';
import type { Connection, SpaceMin as SpaceMinRecord, Tag as TagRecord, TagWithPreview } from '../types';
import { SpaceMin, Tag } from './fragments';
import { gql } from './gql';

const PREVIEW = 'edges { cursor node { trailerPlaybackID } } totalCount';

const tags = (field: string, spaces: string) => `
  ${field}(filters: $filters) {
    edges { __typename node { ...Tag ${spaces} } cursor }
    pageInfo { hasPreviousPage hasNextPage }
    totalCount
  }`;

/** `first` limits the spaces per tag; `filters.first` limits the tags. */
export type SearchTagsVariables = { filters: TagSearchFilters; first: number; after?: string };

export const SearchTags = gql<{ searchTags: Connection<TagWithPreview> | null }, SearchTagsVariables>(
  `query SearchTags($filters: TagSearchFilters!, $first: Int!, $after: String) {
    ${tags('searchTags', `tagSpaces(first: $first, after: $after) { ${PREVIEW} }`)}
  }`,
  Tag,
);

export type TagWithSpaces = TagRecord & { tagSpaces: Connection<SpaceMinRecord> };

export const SearchTagSpaces = gql<{ searchTags: Connection<TagWithSpaces> | null }, SearchTagsVariables>(
  `query SearchTags($filters: TagSearchFilters!, $first: Int!, $after: String) {
    ${tags(
      'searchTags',
      `tagSpaces(first: $first, after: $after) {
        edges { node { ...SpaceMin } cursor } pageInfo { hasPreviousPage hasNextPage } totalCount
      }`,
    )}
  }`,
  Tag,
  SpaceMin,
);

export const SuggestTags = gql<{ suggestTags: Connection<TagWithPreview> | null }, { filters: TagFilters }>(
  `query SuggestTags($filters: TagFilters!) {
    ${tags('suggestTags', `tagSpaces(first: 1) { ${PREVIEW} }`)}
  }`,
  Tag,
);
