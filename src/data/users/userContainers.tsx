import { type ReactNode, useCallback } from 'react';
import { isRefusal, useRepeatedRead } from '../client/useRepeatedRead';
import { type MutationPromise, useTypedMutation } from '../client/useTypedMutation';
import { useWatchedQuery } from '../client/useWatchedQuery';
import { containerOf } from '../containerOf';
import { GenerateReferralCode, Me, Users, UserUpdate } from '../documents/users';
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
