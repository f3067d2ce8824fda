import type { ReactNode } from 'react';
import { ChannelLogger } from '#/runtime/logging/log';
import { editing, readRecord, writeRecord } from '../client/records';
import { type ChangeResult, useChange } from '../client/useChange';
import { gql } from '../documents/gql';
import { type ExploreReply, SpaceExplore } from '../documents/spaces';

const log = new ChannelLogger('GraphQL');

const exploredSpace = gql<{ __typename: 'Space'; exploreCount: number }>(
  'fragment mySpaceExplore on Space { __typename exploreCount }',
);

/** One for the whole app: a user explores one space at a time. */
let confirmation: ReturnType<typeof setTimeout> | undefined;

/** Incremented by `cancel`, so a late response starts no timer. */
let cancellations = 0;

interface Options {
  /** In seconds, on top of what the service asks for. */
  extraWaitTime?: number;
}

/** Counts a visit to a space, once a user has stayed for a while. */
export function useSpaceExplore({ extraWaitTime = 0 }: Options) {
  const { send, data, loading, error } = useChange(SpaceExplore);

  function start(spaceID: string, token?: string): ChangeResult<ExploreReply> {
    const cancellationsBefore = cancellations;
    return send({
      variables: { input: { spaceID, token } },
      update: editing<ExploreReply>((cache, { exploreSpace }) => {
        if (token) {
          const space = readRecord(cache, `Space:${spaceID}`, exploredSpace);
          if (!space) return;
          const exploreCount = space.exploreCount + 1;
          writeRecord(cache, `Space:${spaceID}`, exploredSpace, { ...space, exploreCount });
        } else if (exploreSpace && cancellations === cancellationsBefore) {
          const wait = (extraWaitTime + exploreSpace.waitTime) * 1000;
          confirmation = setTimeout(() => {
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
        clearTimeout(confirmation);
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
