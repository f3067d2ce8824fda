import type { TypedDocumentNode } from '@apollo/client';
import type { ReactNode } from 'react';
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

interface Props
  extends Pick<FeedOptions<SpaceFeedReply, SpaceFeedVariables>, 'variables' | 'fetchPolicy' | 'errorPolicy'> {
  query?: TypedDocumentNode<SpaceFeedReply, SpaceFeedVariables>;
  children: (feed: Omit<Feed<unknown>, 'data'> & FeedVersions & { spaces: SpaceMin[] }) => ReactNode;
}

/** One of the three feeds of the app. */
export function CuratedFeedQuery({ query = SpaceFeed, children, ...options }: Props): ReactNode {
  const { data, ...feed } = useFeed({ ...paging, ...options, query });
  return children({
    ...feed,
    spaces: nodesOf(data?.getSpaceFeed),
    version: data?.getSpaceFeed?.version ?? null,
    latestVersion: data?.getSpaceFeed?.latestVersion ?? null,
  });
}
