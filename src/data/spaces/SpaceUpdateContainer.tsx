import { editing } from '../client/records';
import { type ChangeResult, useChange } from '../client/useChange';
import { containerOf } from '../containerOf';
import { SpaceUpdate, type UpdatedSpace } from '../documents/spaces';
import type { SpaceUpdateInput } from '../inputs';
import type { User } from '../types';
import { moveSpace } from './moveSpace';

type Reply = { updateSpace: UpdatedSpace | null };

/** What a remix takes from its parent, and never changes. */
const NOT_FOR_REMIXES = ['remixParentID', 'hideGPS', 'pointOfInterest', 'place'] as const;

interface Options {
  /** The signed-in user. */
  user?: Pick<User, 'id'> | null;
  /** Of a space that is published once more. */
  republishSpaceID?: string | null;
}

export interface SpaceUpdateResult {
  updateSpace: (input: SpaceUpdateInput & { remixParentID?: string | null }) => ChangeResult<Reply>;
  data: Reply | undefined;
  loading: boolean;
  error: Error | undefined;
}

export function useSpaceUpdate({ user, republishSpaceID }: Options = {}): SpaceUpdateResult {
  const { send, data, loading, error } = useChange(SpaceUpdate);
  return {
    updateSpace: (fields) => {
      if (republishSpaceID && !user) throw new Error('user must provided in order to republish a space');
      const input = { ...fields };
      if (input.remixParentID) for (const field of NOT_FOR_REMIXES) delete input[field];
      delete input.remixParentID;
      return send({
        variables: { input },
        update: editing<Reply>((cache) => {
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
