import type { ReactNode } from 'react';
import { type ChangeResult, useChange } from '../client/useChange';
import { useWatchedQuery } from '../client/useWatchedQuery';
import { containerOf } from '../containerOf';
import { GenerateReferralCode, Me, Users, UserUpdate } from '../documents/users';
import type { UserInput } from '../inputs';
import { nodesOf } from '../lists/connections';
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

interface UsersProps {
  ids: string[];
  children: (args: { error: Error | undefined; loading: boolean; users: UserProfileInfo[] }) => ReactNode;
}

export function UsersContainer({ ids, children }: UsersProps): ReactNode {
  const { data, error, loading } = useWatchedQuery(Users, { variables: { filters: { ids } } });
  return children({ error, loading, users: nodesOf(data?.getUsers) });
}

type UpdateReply = { userUpdate: Payload<UserProfileInfo> | null };

interface UpdateResult {
  /** Takes the fields to change. */
  userUpdate: (input: UserInput) => ChangeResult<UpdateReply>;
  data: UpdateReply | undefined;
  loading: boolean;
  error: Error | string | undefined;
  user: UserProfileInfo | undefined;
}

export function useUserUpdate(): UpdateResult {
  const { send, data, loading, error } = useChange(UserUpdate);
  return {
    userUpdate: (input) => send({ variables: { input } }),
    data,
    loading,
    error: data?.userUpdate?.userErrors?.[0]?.message ?? error,
    user: data?.userUpdate?.node ?? undefined,
  };
}

export const UserUpdateContainer = containerOf(useUserUpdate);

interface ReferralCodeProps {
  children: (args: { error: Error | undefined; loading: boolean; referralCode: string }) => ReactNode;
}

export function ReferralCodeContainer({ children }: ReferralCodeProps): ReactNode {
  const { data, error, loading } = useWatchedQuery(GenerateReferralCode);
  return children({ error, loading, referralCode: data?.generateReferralCode ?? '' });
}
