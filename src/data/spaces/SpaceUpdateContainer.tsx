import { cacheUpdater } from '../client/records';
import { type MutationPromise, useTypedMutation } from '../client/useTypedMutation';
import { containerOf } from '../containerOf';
import { SpaceUpdate, type UpdatedSpace } from '../documents/spaces';
import type { SpaceUpdate as SpaceUpdateInput } from '../schema';
import type { User } from '../types';
import { moveSpace } from './moveSpace';

type UpdateResponse = { updateSpace: UpdatedSpace | null };

/** Fields that a remix inherits from its parent and cannot change. */
const INHERITED_REMIX_FIELDS = ['remixParentID', 'hideGPS', 'pointOfInterest', 'place'] as const;

interface Options {
  /** The signed-in user. */
  user?: Pick<User, 'id'> | null;
  /** The id of the space being republished. */
  republishSpaceID?: string | null;
}

export interface SpaceUpdateResult {
  updateSpace: (
    input: SpaceUpdateInput & { remixParentID?: string | null },
    /** Cancels the request. */
    signal?: AbortSignal,
  ) => MutationPromise<UpdateResponse>;
  data: UpdateResponse | undefined;
  loading: boolean;
  error: Error | undefined;
}

export function useSpaceUpdate({ user, republishSpaceID }: Options = {}): SpaceUpdateResult {
  const { send, data, loading, error } = useTypedMutation(SpaceUpdate);
  return {
    updateSpace: (fields, signal) => {
      if (republishSpaceID && !user) throw new Error('user must provided in order to republish a space');
      const input = { ...fields };
      if (input.remixParentID) for (const field of INHERITED_REMIX_FIELDS) delete input[field];
      delete input.remixParentID;
      return send({
        variables: { input },
        context: { fetchOptions: { signal } },
        update: cacheUpdater<UpdateResponse>((cache) => {
          if (user) moveSpace(cache, input, String(user.id), republishSpaceID);
        }),
      });
    },
    data,
    loading,
    error,
  };
}

export const SpaceUpdateContainer = containerOf(useSpaceUpdate);
