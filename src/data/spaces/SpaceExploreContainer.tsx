import type { ReactNode } from 'react';
import { editing, readRecord, writeRecord } from '../client/records';
import { type ChangeResult, useChange } from '../client/useChange';
import { gql } from '../documents/gql';
import { type ExploreReply, SpaceExplore } from '../documents/spaces';

const exploredSpace = gql<{ __typename: 'Space'; exploreCount: number }>(
  'fragment mySpaceExplore on Space { __typename exploreCount }',
);

/** One for the whole app: a person explores one space at a time. */
let confirmation: ReturnType<typeof setTimeout> | undefined;

/** Rises with each `cancel`, so that a reply that comes after it starts no timer. */
let cancellations = 0;

interface Props {
  /** In seconds, on top of what the service asks for. */
  extraWaitTime?: number;
  children: (args: {
    data: ExploreReply | undefined;
    loading: boolean;
    error: Error | undefined;
    exploreSpace: {
      start: (spaceID: string, token?: string) => ChangeResult<ExploreReply>;
      cancel: () => void;
    };
  }) => ReactNode;
}

/** Counts a visit to a space, once a person has stayed for a while. */
export function SpaceExploreContainer({ extraWaitTime = 0, children }: Props): ReactNode {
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
          confirmation = setTimeout(() => start(spaceID, exploreSpace.token), wait);
        }
      }),
    });
  }

  return children({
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
  });
}
