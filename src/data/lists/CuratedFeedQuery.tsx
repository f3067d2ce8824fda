import type { TypedDocumentNode } from '@apollo/client';
import { containerOf } from '../containerOf';
import {
  type FeedVersions,
  SpaceFeed,
  type SpaceFeedReply,
  type SpaceFeedVariables,
} from '../documents/feed';
import type { SpaceMin } from '../types';
import { nodesOf, pagingThrough } from './connections';
import { type Feed, type FeedOptions, useFeed } from './FeedQuery';

// All pages of one feed come from the same version of it.
const paging = pagingThrough(
  (held: SpaceFeedReply) => held.getSpaceFeed,
  (after, variables: SpaceFeedVariables, held) => ({
    ...variables,
    filters: { ...variables.filters, after, version: held.getSpaceFeed?.version ?? null },
  }),
);

interface Options
  extends Pick<FeedOptions<SpaceFeedReply, SpaceFeedVariables>, 'variables' | 'fetchPolicy' | 'errorPolicy'> {
  query?: TypedDocumentNode<SpaceFeedReply, SpaceFeedVariables>;
}

type CuratedFeed = Omit<Feed<unknown>, 'data'> & FeedVersions & { spaces: SpaceMin[] };

/** One of the three feeds of the app. */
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
