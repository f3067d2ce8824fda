import type { TypedDocumentNode } from '@apollo/client';
import { containerOf } from '../containerOf';
import { Spaces, type SpacesReply, type SpacesVariables } from '../documents/spaces';
import type { SpaceMin } from '../types';
import { afterInFilters, nodesOf, pagingThrough, withoutDeleted } from './connections';
import { type Feed, type FeedOptions, useFeed } from './FeedQuery';

const paging = pagingThrough((held: SpacesReply) => held.getSpaces, afterInFilters<SpacesVariables>);

/** Names a list, so that another screen can show the same one. */
export interface SpaceListQuery {
  query: TypedDocumentNode<SpacesReply, SpacesVariables>;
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
  extends Pick<FeedOptions<SpacesReply, SpacesVariables>, 'variables' | 'fetchPolicy' | 'errorPolicy'> {
  query?: SpaceListQuery['query'];
  retainDeletedSpaces?: boolean;
}

/** The spaces that fit the filters. */
export function useSpaceFeed({
  query = Spaces,
  retainDeletedSpaces = false,
  ...options
}: Options): SpaceFeedResult {
  const { data, ...feed } = useFeed({ ...paging, ...options, query });
  const held = nodesOf(data?.getSpaces);
  const shown = retainDeletedSpaces ? held : withoutDeleted(held);
  const total = data?.getSpaces?.totalCount;
  return {
    ...feed,
    spaces: data && shown,
    totalCount: total === undefined ? null : total - (held.length - shown.length),
    query: { query, variables: options.variables },
  };
}

export const SpaceFeedQuery = containerOf(useSpaceFeed);
