import { uuid } from '#/platform/uuid';
import { errorOf, hasUserErrors, type RequestError } from '../client/errors';
import { cacheUpdater } from '../client/records';
import { type MutationPromise, useTypedMutation } from '../client/useTypedMutation';
import { containerOf } from '../containerOf';
import { LikeCreate, LikeDelete } from '../documents/likes';
import type { LikeInput } from '../schema';
import type { Like, LikeSite, Payload, User } from '../types';
import { editLikeSite, updateLikeSiteWithLike, updateSiteWithUnlike } from './likeEdits';
import { isLikePending, OPTIMISTIC_LIKE_ID, OPTIMISTIC_UNLIKE_ID } from './optimisticLikeIDs';

type CreateResponse = { likeCreate: Payload<Like> | null };
type DeleteResponse = { likeDelete: Payload<Like> | null };

const PENDING = 'The last change of this like is not confirmed yet.';

interface CreateOptions {
  /** The signed-in user. */
  creator: User;
}

interface CreateResult {
  createLike: (site: LikeSite) => MutationPromise<CreateResponse>;
  data: CreateResponse | undefined;
  loading: boolean;
  error: RequestError;
  like: Like | undefined;
}

export function useCreateLike({ creator }: CreateOptions): CreateResult {
  const { send, data, loading, error } = useTypedMutation(LikeCreate);
  return {
    createLike: (site) => {
      if (isLikePending(site.myLikeID)) return Promise.reject(new Error(PENDING));
      return send({
        variables: {
          input: {
            id: uuid.random(),
            target: site.__typename.toUpperCase() as LikeInput['target'],
            objectID: site.id,
          },
        },
        optimisticResponse: {
          likeCreate: {
            __typename: 'LikePayload',
            id: OPTIMISTIC_LIKE_ID,
            node: { __typename: 'Like', id: OPTIMISTIC_LIKE_ID, createdAt: String(Date.now()), creator },
            userErrors: null,
          },
        },
        update: cacheUpdater<CreateResponse>((cache, { likeCreate }) => {
          if (!likeCreate || hasUserErrors(likeCreate)) return;
          editLikeSite(cache, site, (cached) => updateLikeSiteWithLike(cached, { likeCreate }));
        }),
      });
    },
    data,
    loading,
    error: errorOf(data?.likeCreate, error),
    like: data?.likeCreate?.node ?? undefined,
  };
}

export const LikeCreateContainer = containerOf(useCreateLike);

interface DeleteResult {
  deleteLike: (site: LikeSite) => MutationPromise<DeleteResponse>;
  data: DeleteResponse | undefined;
  loading: boolean;
  error: RequestError;
}

export function useDeleteLike(): DeleteResult {
  const { send, data, loading, error } = useTypedMutation(LikeDelete);
  return {
    deleteLike: (site) => {
      if (isLikePending(site.myLikeID)) return Promise.reject(new Error(PENDING));
      return send({
        variables: { id: site.myLikeID ?? '' },
        optimisticResponse: {
          likeDelete: { __typename: 'LikePayload', id: OPTIMISTIC_UNLIKE_ID, node: null, userErrors: null },
        },
        update: cacheUpdater<DeleteResponse>((cache, { likeDelete }) => {
          if (!likeDelete || hasUserErrors(likeDelete)) return;
          editLikeSite(cache, site, (cached) => updateSiteWithUnlike(cached, { likeDelete }));
        }),
      });
    },
    data,
    loading,
    error: errorOf(data?.likeDelete, error),
  };
}

export const LikeDeleteContainer = containerOf(useDeleteLike);
