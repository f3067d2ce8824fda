import type { TypedDocumentNode } from '@apollo/client';
import { containerOf } from '../containerOf';
import { Spaces, type SpacesResponse, type SpacesVariables } from '../documents/spaces';
import type { SpaceMin } from '../types';
import { createPaging, nodesOf, withFilterCursor, withoutDeleted } from './connections';
import { type Feed, type FeedOptions, useFeed } from './FeedQuery';

const paging = createPaging((cached: SpacesResponse) => cached.getSpaces, withFilterCursor<SpacesVariables>);

/** Identifies a list, so that another screen can show the same one. */
export interface SpaceListQuery {
  query: TypedDocumentNode<SpacesResponse, SpacesVariables>;
  variables: SpacesVariables;
}

export interface SpaceFeedResult extends Omit<Feed<unknown>, 'data'> {
  /** Null until data is cached. */
  spaces: SpaceMin[] | null;
  /** Null until data is cached, and for lists queried without a total. */
  totalCount: number | null;
  query: SpaceListQuery;
}

interface Options
  extends Pick<FeedOptions<SpacesResponse, SpacesVariables>, 'variables' | 'fetchPolicy' | 'errorPolicy'> {
  query?: SpaceListQuery['query'];
  retainDeletedSpaces?: boolean;
}

/** Loads the spaces that match the filters. */
export function useSpaceFeed({
  query = Spaces,
  retainDeletedSpaces = false,
  ...options
}: Options): SpaceFeedResult {
  const { data, ...feed } = useFeed({ ...paging, ...options, query });
  const cached = nodesOf(data?.getSpaces);
  const visible = retainDeletedSpaces ? cached : withoutDeleted(cached);
  const total = data?.getSpaces?.totalCount;
  return {
    ...feed,
    spaces: data && visible,
    totalCount: total === undefined ? null : total - (cached.length - visible.length),
    query: { query, variables: options.variables },
  };
}

export const SpaceFeedQuery = containerOf(useSpaceFeed);
