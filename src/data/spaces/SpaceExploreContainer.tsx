import type { ReactNode } from 'react';
import { ChannelLogger } from '#/runtime/logging/log';
import { cacheUpdater, readRecord, writeRecord } from '../client/records';
import { type MutationPromise, useTypedMutation } from '../client/useTypedMutation';
import { gql } from '../documents/gql';
import { type ExploreResponse, SpaceExplore } from '../documents/spaces';

const log = new ChannelLogger('GraphQL');

const exploredSpace = gql<{ __typename: 'Space'; exploreCount: number }>(
  'fragment mySpaceExplore on Space { __typename exploreCount }',
);

/** Module-level, since a user explores one space at a time. */
let confirmationTimer: ReturnType<typeof setTimeout> | undefined;

/** Incremented by `cancel`, so a late response starts no timer. */
let cancellations = 0;

interface Options {
  /** In seconds, added to the service's `waitTime`. */
  extraWaitTime?: number;
}

/** Counts a visit to a space once the user has stayed long enough. */
export function useSpaceExplore({ extraWaitTime = 0 }: Options) {
  const { send, data, loading, error } = useTypedMutation(SpaceExplore);

  function start(spaceID: string, token?: string): MutationPromise<ExploreResponse> {
    const cancellationsBefore = cancellations;
    return send({
      variables: { input: { spaceID, token } },
      update: cacheUpdater<ExploreResponse>((cache, { exploreSpace }) => {
        if (token) {
          const space = readRecord(cache, `Space:${spaceID}`, exploredSpace);
          if (!space) return;
          const exploreCount = space.exploreCount + 1;
          writeRecord(cache, `Space:${spaceID}`, exploredSpace, { ...space, exploreCount });
        } else if (exploreSpace && cancellations === cancellationsBefore) {
          const wait = (extraWaitTime + exploreSpace.waitTime) * 1000;
          confirmationTimer = setTimeout(() => {
            start(spaceID, exploreSpace.token).catch((error) =>
              log.warn('Could not confirm the visit', error),
            );
          }, wait);
        }
      }),
    });
  }

  return {
    data,
    loading,
    error,
    exploreSpace: {
      start,
      cancel: () => {
        cancellations++;
        clearTimeout(confirmationTimer);
      },
    },
  };
}

export function SpaceExploreContainer({
  children,
  ...options
}: Options & { children: (result: ReturnType<typeof useSpaceExplore>) => ReactNode }): ReactNode {
  return children(useSpaceExplore(options));
}
