import { type ReactNode, useCallback, useEffect } from 'react';
import { OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import { keepLoading } from '#/loading/keepLoading';
import { useGraphQLClient } from '../client/GraphQLClientContext';
import { readBetweenWrites } from '../client/pendingWrites';
import { isRefusal, useRepeatedRead } from '../client/useRepeatedRead';
import { type MutationPromise, useTypedMutation } from '../client/useTypedMutation';
import { useWatchedQuery } from '../client/useWatchedQuery';
import { containerOf } from '../containerOf';
import { FreshUsers, GenerateReferralCode, Me, Users, UserUpdate } from '../documents/users';
import { nodesOf } from '../lists/connections';
import type { UserInput } from '../schema';
import type { MyUserProfileInfo, Payload, UserProfileInfo } from '../types';

interface MeProps {
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    user: MyUserProfileInfo | null;
  }) => ReactNode;
}

export function MeContainer({ children }: MeProps): ReactNode {
  const { data, error, loading } = useWatchedQuery(Me);
  return children({ error, loading, user: data?.me ?? null });
}

/** The users with the given ids. The list is also empty after a failure, so check `error`. */
export function useUsers({ ids, skip }: { ids: string[]; skip?: boolean }) {
  const { data, error, loading, refetch } = useWatchedQuery(Users, { variables: { filters: { ids } }, skip });
  const users: UserProfileInfo[] = nodesOf(data?.getUsers);
  return { error, loading, users, refetch: useCallback(() => void refetch().catch(() => {}), [refetch]) };
}

export const UsersContainer = containerOf(useUsers);

/** Updates the cached details and follow counts of a user. Until there is a response, the cached ones stay. */
export function useFreshUser({ id, skip = false }: { id: string; skip?: boolean }): void {
  const client = useGraphQLClient();
  useEffect(() => {
    if (skip || id === OFFLINE_USER_ID) return;
    const request = { query: FreshUsers, variables: { filters: { ids: [id] } } };
    const read = () =>
      client.query({ ...request, fetchPolicy: 'no-cache', context: { queryDeduplication: false } });
    return keepLoading(() => readBetweenWrites(client, read), {
      onLoaded: ({ data }) => data && client.writeQuery({ ...request, data }),
      isFinal: isRefusal,
    });
  }, [client, id, skip]);
}

type UpdateResponse = { userUpdate: Payload<UserProfileInfo> | null };

interface UpdateResult {
  /** Takes the fields to change. */
  userUpdate: (input: UserInput) => MutationPromise<UpdateResponse>;
  data: UpdateResponse | undefined;
  loading: boolean;
  error: Error | string | undefined;
  user: UserProfileInfo | undefined;
}

export function useUserUpdate(): UpdateResult {
  const { send, data, loading, error } = useTypedMutation(UserUpdate);
  return {
    userUpdate: (input) => send({ variables: { input } }),
    data,
    loading,
    error: data?.userUpdate?.userErrors?.[0]?.message ?? error,
    user: data?.userUpdate?.node ?? undefined,
  };
}

export const UserUpdateContainer = containerOf(useUserUpdate);

export function useReferralCode() {
  const { data, error, loading } = useWatchedQuery(GenerateReferralCode);
  useRepeatedRead(GenerateReferralCode, {}, { skip: !error || isRefusal(error) });
  return { error, loading, referralCode: data?.generateReferralCode ?? '' };
}

export const ReferralCodeContainer = containerOf(useReferralCode);
