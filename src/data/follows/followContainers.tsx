import { uuid } from '#/platform/uuid';
import { hasUserErrors } from '../client/errors';
import { cacheUpdater } from '../client/records';
import { type MutationPromise, useTypedMutation } from '../client/useTypedMutation';
import { containerOf } from '../containerOf';
import { SubscriptionCreate, SubscriptionDelete } from '../documents/follows';
import type { Payload, SpaceBase, Subscription, User, UserError, UserSubscription } from '../types';
import { editFollow, editSpaceFollow, editUnfollow } from './editFollows';

/** Placeholder for `mySubscriptionID` while a follow is pending. */
export const OPTIMISTIC_SUBSCRIBE_ID = '-1';

type CreateResponse = { subscriptionCreate: Payload<Subscription> | null };
type DeleteResponse = { subscriptionDelete: Payload<Subscription> | null };
type Followed = Pick<UserSubscription, 'id' | 'mySubscriptionID'>;

/** Once there is a response, only its user errors count. */
function responseError(
  data: object | undefined,
  payload: Payload<unknown> | null | undefined,
  error: Error | undefined,
): UserError[] | Error | null | undefined {
  if (!data) return error;
  return hasUserErrors(payload) ? payload?.userErrors : null;
}

interface CreateResult {
  createSubscriptionWithSpace: (
    space: Pick<SpaceBase, 'id' | 'name' | 'mySubscriptionID'>,
  ) => MutationPromise<CreateResponse>;
  createSubscriptionWithUser: (
    user: Followed & Pick<User, 'username'>,
    viewer: Followed,
  ) => MutationPromise<CreateResponse>;
  data: CreateResponse | undefined;
  loading: boolean;
  error: UserError[] | Error | null | undefined;
  subscription: Subscription | undefined;
}

export function useCreateSubscription(): CreateResult {
  const { send, data, loading, error } = useTypedMutation(SubscriptionCreate);

  function follow(
    target: Subscription['target'],
    { id, mySubscriptionID }: Followed,
    name: string | null,
    edit: (cache: Parameters<typeof editFollow>[0], subscriptionID: string) => void,
  ): MutationPromise<CreateResponse> {
    if (mySubscriptionID) return Promise.reject('hasSub');
    return send({
      variables: { input: { id: uuid.random(), target, objectID: id } },
      optimisticResponse: {
        subscriptionCreate: {
          __typename: 'SubscriptionPayload',
          id: OPTIMISTIC_SUBSCRIBE_ID,
          node: {
            __typename: 'Subscription',
            id: OPTIMISTIC_SUBSCRIBE_ID,
            target,
            object: { __typename: 'NodeInfo', id, name },
            createdAt: String(Date.now()),
          },
          userErrors: null,
        },
      },
      update: cacheUpdater<CreateResponse>((cache, { subscriptionCreate }) => {
        const subscriptionID = subscriptionCreate?.node?.id;
        if (subscriptionID) edit(cache, subscriptionID);
      }),
    });
  }

  return {
    createSubscriptionWithSpace: (space) =>
      follow('SPACE', space, space.name, (cache, id) => editSpaceFollow(cache, space.id, id)),
    createSubscriptionWithUser: (user, viewer) =>
      follow('USER', user, user.username, (cache, id) => editFollow(cache, user, viewer, id)),
    data,
    loading,
    error: responseError(data, data?.subscriptionCreate, error),
    subscription: data?.subscriptionCreate?.node ?? undefined,
  };
}

export const SubscriptionCreateContainer = containerOf(useCreateSubscription);

interface DeleteResult {
  deleteSubscriptionWithSpace: (space: Followed) => MutationPromise<DeleteResponse>;
  deleteSubscriptionWithUser: (user: Followed, viewer: Followed) => MutationPromise<DeleteResponse>;
  data: DeleteResponse | undefined;
  loading: boolean;
  error: UserError[] | Error | null | undefined;
}

export function useDeleteSubscription(): DeleteResult {
  const { send, data, loading, error } = useTypedMutation(SubscriptionDelete);

  function unfollow(
    { mySubscriptionID }: Followed,
    edit: (cache: Parameters<typeof editUnfollow>[0]) => void,
  ): MutationPromise<DeleteResponse> {
    if (mySubscriptionID === OPTIMISTIC_SUBSCRIBE_ID) return Promise.reject('invalid id');
    return send({
      variables: { id: mySubscriptionID ?? '' },
      optimisticResponse: {
        subscriptionDelete: { __typename: 'SubscriptionPayload', node: null, userErrors: null },
      },
      // Applied for any response, so a follow unknown to the service is still removed.
      update: cacheUpdater<DeleteResponse>(edit),
    });
  }

  return {
    deleteSubscriptionWithSpace: (space) =>
      unfollow(space, (cache) => editSpaceFollow(cache, space.id, null)),
    deleteSubscriptionWithUser: (user, viewer) =>
      unfollow(user, (cache) => editUnfollow(cache, user, viewer)),
    data,
    loading,
    error: responseError(data, data?.subscriptionDelete, error),
  };
}

export const SubscriptionDeleteContainer = containerOf(useDeleteSubscription);
