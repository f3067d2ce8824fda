import type { TypedDocumentNode } from '@apollo/client';
import { containerOf } from '../containerOf';
import {
  type FeedVersions,
  SpaceFeed,
  type SpaceFeedResponse,
  type SpaceFeedVariables,
} from '../documents/feed';
import type { SpaceMin } from '../types';
import { createPaging, nodesOf } from './connections';
import { type Feed, type FeedOptions, useFeed } from './FeedQuery';

// Requests all pages from the same version of the feed.
const paging = createPaging(
  (cached: SpaceFeedResponse) => cached.getSpaceFeed,
  (after, variables: SpaceFeedVariables, cached) => ({
    ...variables,
    filters: { ...variables.filters, after, version: cached.getSpaceFeed?.version ?? null },
  }),
);

interface Options
  extends Pick<
    FeedOptions<SpaceFeedResponse, SpaceFeedVariables>,
    'variables' | 'fetchPolicy' | 'errorPolicy' | 'skip'
  > {
  query?: TypedDocumentNode<SpaceFeedResponse, SpaceFeedVariables>;
}

type CuratedFeed = Omit<Feed<unknown>, 'data'> & FeedVersions & { spaces: SpaceMin[] };

/** Loads one of the app's three feeds. */
export function useCuratedFeed({ query = SpaceFeed, ...options }: Options): CuratedFeed {
  const { data, ...feed } = useFeed({ ...paging, ...options, query });
  return {
    ...feed,
    spaces: nodesOf(data?.getSpaceFeed),
    version: data?.getSpaceFeed?.version ?? null,
    latestVersion: data?.getSpaceFeed?.latestVersion ?? null,
  };
}

export const CuratedFeedQuery = containerOf(useCuratedFeed);
