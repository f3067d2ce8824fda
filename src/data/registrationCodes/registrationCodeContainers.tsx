import type { ApolloCache } from '@apollo/client';
import type { ReactNode } from 'react';
import { editing } from '../client/records';
import { type ChangeResult, useChange } from '../client/useChange';
import { useWatchedQuery } from '../client/useWatchedQuery';
import { containerOf } from '../containerOf';
import {
  RegistrationCodeClaim,
  RegistrationCodeShare,
  RegistrationCodes,
  type RegistrationCodesReply,
  RegistrationCodesRequestMore,
  type RegistrationCodesVariables,
} from '../documents/registrationCodes';
import { nodesOf } from '../lists/connections';
import type { MoreCodesRequestStatus, RegistrationCode } from '../types';

/** All containers of codes use these variables unless told otherwise, and so the same list. */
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

type CodeList = NonNullable<RegistrationCodesReply['getRegistrationCodes']>;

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

type ShareReply = { shareRegistrationCode: RegistrationCode | null };

interface ShareProps extends Variables {
  children: (
    args: State<ShareReply> & { shareCode: (code: string) => ChangeResult<ShareReply> },
  ) => ReactNode;
}

export function RegistrationCodeShareContainer({
  variables = DEFAULT_REG_CODE_QUERY_VARS,
  children,
}: ShareProps): ReactNode {
  const { send, error, loading, data } = useChange(RegistrationCodeShare);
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
        update: editing<ShareReply>((cache) => {
          editStatus(cache, variables, ({ edges, moreCodesRequestStatus }) => {
            const allShared = edges.every(({ node }) => node.shareStatus === 'SHARED');
            return allShared && moreCodesRequestStatus === 'NOT_REQUESTABLE' ? 'REQUESTABLE' : null;
          });
        }),
      }),
  });
}

type MoreReply = { requestMoreRegistrationCodes: MoreCodesRequestStatus | null };

interface MoreProps extends Variables {
  children: (args: State<MoreReply> & { requestMoreCodes: () => ChangeResult<MoreReply> }) => ReactNode;
}

export function RegistrationCodesRequestMoreContainer({
  variables = DEFAULT_REG_CODE_QUERY_VARS,
  children,
}: MoreProps): ReactNode {
  const { send, error, loading, data } = useChange(RegistrationCodesRequestMore);
  return children({
    error,
    loading,
    data,
    requestMoreCodes: () =>
      send({
        optimisticResponse: { requestMoreRegistrationCodes: 'REQUESTED' },
        update: editing<MoreReply>((cache, { requestMoreRegistrationCodes }) => {
          editStatus(cache, variables, () => requestMoreRegistrationCodes);
        }),
      }),
  });
}

type ClaimReply = { claimRegistrationCode: RegistrationCode | null };

interface ClaimProps {
  children: (
    args: State<ClaimReply> & { claimRegistrationCode: (code: string) => ChangeResult<ClaimReply> },
  ) => ReactNode;
}

export function RegistrationCodeClaimContainer({ children }: ClaimProps): ReactNode {
  const { send, error, loading, data } = useChange(RegistrationCodeClaim);
  return children({
    error,
    loading,
    data,
    claimRegistrationCode: (code) => send({ variables: { registrationCode: code } }),
  });
}
