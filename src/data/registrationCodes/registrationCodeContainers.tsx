import type { ApolloCache } from '@apollo/client';
import type { ReactNode } from 'react';
import { cacheUpdater } from '../client/records';
import { type MutationPromise, useTypedMutation } from '../client/useTypedMutation';
import { useWatchedQuery } from '../client/useWatchedQuery';
import { containerOf } from '../containerOf';
import {
  RegistrationCodeClaim,
  RegistrationCodeShare,
  RegistrationCodes,
  RegistrationCodesRequestMore,
  type RegistrationCodesResponse,
  type RegistrationCodesVariables,
} from '../documents/registrationCodes';
import { nodesOf } from '../lists/connections';
import type { MoreCodesRequestStatus } from '../schema';
import type { RegistrationCode } from '../types';

/** The default variables of all registration code containers, so that they share one cached list. */
export const DEFAULT_REG_CODE_QUERY_VARS: RegistrationCodesVariables = { filters: { first: 1000 } };

interface Variables {
  variables?: RegistrationCodesVariables;
}

/** The signed-in user's invitation codes. */
export function useRegistrationCodes({ variables = DEFAULT_REG_CODE_QUERY_VARS }: Variables) {
  const { data, error, loading, refetch } = useWatchedQuery(RegistrationCodes, {
    variables,
    fetchPolicy: 'cache-and-network',
  });
  const list = data?.getRegistrationCodes;
  return {
    error,
    loading,
    refetch: () => void refetch().catch(() => {}),
    moreCodesStatus: list?.moreCodesRequestStatus,
    codes: nodesOf(list),
  };
}

export const RegistrationCodesContainer = containerOf(useRegistrationCodes);

type CodeList = NonNullable<RegistrationCodesResponse['getRegistrationCodes']>;

/** Updates the status of cached codes; returning no status leaves a code unchanged. */
function editStatus(
  cache: ApolloCache,
  variables: RegistrationCodesVariables,
  edit: (list: CodeList) => MoreCodesRequestStatus | null | undefined,
): void {
  const queryOptions = { query: RegistrationCodes, variables };
  const list = cache.readQuery(queryOptions)?.getRegistrationCodes;
  const moreCodesRequestStatus = list && edit(list);
  if (!moreCodesRequestStatus) return;
  cache.writeQuery({ ...queryOptions, data: { getRegistrationCodes: { ...list, moreCodesRequestStatus } } });
}

interface State<Data> {
  error: Error | undefined;
  loading: boolean;
  data: Data | undefined;
}

type ShareResponse = { shareRegistrationCode: RegistrationCode | null };

interface ShareProps extends Variables {
  children: (
    args: State<ShareResponse> & { shareCode: (code: string) => MutationPromise<ShareResponse> },
  ) => ReactNode;
}

export function RegistrationCodeShareContainer({
  variables = DEFAULT_REG_CODE_QUERY_VARS,
  children,
}: ShareProps): ReactNode {
  const { send, error, loading, data } = useTypedMutation(RegistrationCodeShare);
  return children({
    error,
    loading,
    data,
    shareCode: (code) =>
      send({
        variables: { registrationCode: code },
        optimisticResponse: {
          shareRegistrationCode: {
            __typename: 'RegistrationCode',
            id: code,
            cohortName: 'REFERRAL_CODE',
            shareStatus: 'SHARED',
            usedBy: null,
          },
        },
        // A user who has shared their last code may request more.
        update: cacheUpdater<ShareResponse>((cache) => {
          editStatus(cache, variables, ({ edges, moreCodesRequestStatus }) => {
            const allShared = edges.every(({ node }) => node.shareStatus === 'SHARED');
            return allShared && moreCodesRequestStatus === 'NOT_REQUESTABLE' ? 'REQUESTABLE' : null;
          });
        }),
      }),
  });
}

type RequestMoreResponse = { requestMoreRegistrationCodes: MoreCodesRequestStatus | null };

interface RequestMoreProps extends Variables {
  children: (
    args: State<RequestMoreResponse> & { requestMoreCodes: () => MutationPromise<RequestMoreResponse> },
  ) => ReactNode;
}

export function RegistrationCodesRequestMoreContainer({
  variables = DEFAULT_REG_CODE_QUERY_VARS,
  children,
}: RequestMoreProps): ReactNode {
  const { send, error, loading, data } = useTypedMutation(RegistrationCodesRequestMore);
  return children({
    error,
    loading,
    data,
    requestMoreCodes: () =>
      send({
        optimisticResponse: { requestMoreRegistrationCodes: 'REQUESTED' },
        update: cacheUpdater<RequestMoreResponse>((cache, { requestMoreRegistrationCodes }) => {
          editStatus(cache, variables, () => requestMoreRegistrationCodes);
        }),
      }),
  });
}

type ClaimResponse = { claimRegistrationCode: RegistrationCode | null };

interface ClaimProps {
  children: (
    args: State<ClaimResponse> & { claimRegistrationCode: (code: string) => MutationPromise<ClaimResponse> },
  ) => ReactNode;
}

export function RegistrationCodeClaimContainer({ children }: ClaimProps): ReactNode {
  const { send, error, loading, data } = useTypedMutation(RegistrationCodeClaim);
  return children({
    error,
    loading,
    data,
    claimRegistrationCode: (code) => send({ variables: { registrationCode: code } }),
  });
}
