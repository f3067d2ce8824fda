/*
 * Offers the check for newer content as components. Each one builds a poll function and hands it
 * to AppStateTrigger, and the results go to the caller through callbacks, as no state is kept here
 * but the swipe count. The exported comparisons then decide whether a reported value beats the
 * loaded list.
 */
import type { TypedDocumentNode } from '@apollo/client';
import { type ReactNode, useRef } from 'react';
import { AppStateTrigger } from '#/core/device/AppStateTrigger';
import { useGraphQLClient } from '#/data/client/GraphQLClientContext';
import { SpaceFeed, type SpaceFeedVariables } from '#/data/documents/feed';
import type { SpaceMin } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Feed');

type Version = string | number | null | undefined;

/**
 * Parses both sides to integers, so '10' beats '9' and equal versions give false. Until both
 * versions are known the result is false.
 */
export const isLatestVersionHigherThanFeed = (polled: Version, loaded: Version): boolean =>
  Boolean(polled && loaded) && Number.parseInt(String(polled), 10) > Number.parseInt(String(loaded), 10);

/**
 * Only the first loaded space is looked at. When either time is absent or malformed, Date.parse
 * yields NaN and the result is false.
 */
export const isMoreRecentThanFeed = (
  polled: string | null | undefined,
  spaces: readonly Pick<SpaceMin, 'updatedAt'>[] | null | undefined,
): boolean => Date.parse(polled ?? '') > Date.parse(spaces?.[0]?.updatedAt ?? '');

interface PollProps<Data> {
  query: TypedDocumentNode<Data, SpaceFeedVariables>;
  variables: SpaceFeedVariables;
  onDataReceived(data: Data): void;
}

/** Returns a function that runs the query past the cache, so that the loaded feed stays as it is. */
function usePoll<Data>({ query, variables, onDataReceived }: PollProps<Data>): () => void {
  const client = useGraphQLClient();
  return () => {
    client.query({ query, variables, fetchPolicy: 'no-cache' }).then(
      ({ data }) => data && onDataReceived(data as Data),
      (error) => log.warn('Failed to check for newer content', error),
    );
  };
}

/** Polls the version of the curated feed whenever the app returns from the background. */
export function LatestFeedVersion<Data>(props: PollProps<Data>) {
  return <AppStateTrigger onUnbackground={usePoll(props)} />;
}

type SwipeChild = (counter: { onSwipe(): void }) => ReactNode;

interface SwipeCounterProps {
  threshold: number;
  onThresholdReached(): void;
  children: SwipeChild;
}

/**
 * Passes its children a swipe callback and renders only what they return. The count lives in a
 * ref, so it survives renders without causing them.
 */
export function SwipeCounterController({
  threshold,
  onThresholdReached,
  children,
}: SwipeCounterProps): ReactNode {
  const numSwipes = useRef(0);
  return children({
    onSwipe() {
      if (++numSwipes.current < threshold) return;
      // Reset before the callback, so each round needs the full threshold again: at 3, swipes 3, 6
      // and 9 fire.
      numSwipes.current = 0;
      onThresholdReached();
    },
  });
}

interface MostRecentProps {
  variables: SpaceFeedVariables;
  setMostRecentUpdated(updatedAt: string): void;
  swipeThreshold: number;
  children: SwipeChild;
}

/** Polls the update time of a feed's first space, on return from the background and after every few swipes. */
export function MostRecentSpaceUpdated({
  variables,
  setMostRecentUpdated,
  swipeThreshold,
  children,
}: MostRecentProps) {
  // One function serves both triggers, so a return from the background and a full swipe count run
  // the same query. The background trigger does not reset the count.
  const check = usePoll({
    query: SpaceFeed,
    variables,
    onDataReceived({ getSpaceFeed }) {
      const first = getSpaceFeed?.edges[0]?.node;
      // Skipped for an empty feed, which leaves the caller's value untouched.
      if (first) setMostRecentUpdated(first.updatedAt);
    },
  });
  return (
    <AppStateTrigger onUnbackground={check}>
      <SwipeCounterController threshold={swipeThreshold} onThresholdReached={check}>
        {children}
      </SwipeCounterController>
    </AppStateTrigger>
  );
}
