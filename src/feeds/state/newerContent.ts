/*
 * Finds out whether the server has newer content than the loaded feed. Two hooks poll through a
 * shared query runner and keep the latest answer in state, apart from the loaded list. The
 * exported comparisons set that answer against the list, and count a missing answer as not newer.
 */
import type { TypedDocumentNode } from '@apollo/client';
import { useRef, useState } from 'react';
import { useAppStateTrigger } from '#/core/device/AppStateTrigger';
import { useGraphQLClient } from '#/data/client/GraphQLClientContext';
import { SpaceFeed, SpaceFeedLatestVersion, type SpaceFeedVariables } from '#/data/documents/feed';
import type { SpaceMin } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Feed');

type Version = string | number | null | undefined;

/**
 * Compares as integers, since as strings '10' would sort before '9'. A missing version on either
 * side gives false, and so does the number 0.
 */
export const isLatestVersionHigherThanFeed = (polled: Version, loaded: Version): boolean =>
  Boolean(polled && loaded) && Number.parseInt(String(polled), 10) > Number.parseInt(String(loaded), 10);

/**
 * Compares instants, not text, so differing time zone offsets are fine. A missing or unreadable
 * date parses to NaN, and any comparison with NaN is false; an empty list therefore never counts
 * as outdated.
 */
export const isMoreRecentThanFeed = (
  polled: string | null | undefined,
  spaces: readonly Pick<SpaceMin, 'updatedAt'>[] | null | undefined,
): boolean => Date.parse(polled ?? '') > Date.parse(spaces?.[0]?.updatedAt ?? '');

/**
 * Runs the query past the cache, so that the loaded feed stays as it is, whenever the app returns from the background.
 * Returns a function that runs it at once.
 */
function usePoll<Data>(
  query: TypedDocumentNode<Data, SpaceFeedVariables>,
  variables: SpaceFeedVariables,
  onDataReceived: (data: Data) => void,
): () => void {
  const client = useGraphQLClient();
  const poll = () => {
    client.query({ query, variables, fetchPolicy: 'no-cache' }).then(
      ({ data }) => data && onDataReceived(data as Data),
      (error) => log.warn('Failed to check for newer content', error),
    );
  };
  useAppStateTrigger({ onUnbackground: poll });
  return poll;
}

/** Polls the version of a curated feed. */
export function useLatestFeedVersion(variables: SpaceFeedVariables): Version {
  const [latestVersion, setLatestVersion] = useState<Version>();
  usePoll(SpaceFeedLatestVersion, variables, ({ getSpaceFeed }) => {
    // A reply without a feed keeps the last known version.
    if (getSpaceFeed) setLatestVersion(getSpaceFeed.latestVersion);
  });
  return latestVersion;
}

interface SwipeCounterOptions {
  threshold: number;
  onThresholdReached(): void;
}

function useSwipeCounterController({ threshold, onThresholdReached }: SwipeCounterOptions) {
  // A ref, because counting must not render the feed again on each swipe.
  const numSwipes = useRef(0);
  const onSwipe = () => {
    // With a threshold of 3, swipes one and two return here; the third resets the count and fires.
    if (++numSwipes.current < threshold) return;
    numSwipes.current = 0;
    onThresholdReached();
  };
  return { onSwipe };
}

interface MostRecentOptions {
  variables: SpaceFeedVariables;
  swipeThreshold: number;
}

/** Polls the update time of a feed's first space, also after every few swipes. */
export function useMostRecentSpaceUpdated({ variables, swipeThreshold }: MostRecentOptions) {
  const [mostRecentUpdated, setMostRecentUpdated] = useState<string>();
  const poll = usePoll(SpaceFeed, variables, ({ getSpaceFeed }) => {
    const first = getSpaceFeed?.edges[0]?.node;
    // An empty feed has no first space, so the earlier time stays.
    if (first) setMostRecentUpdated(first.updatedAt);
  });
  const { onSwipe } = useSwipeCounterController({ threshold: swipeThreshold, onThresholdReached: poll });
  return { mostRecentUpdated, onSwipe };
}
