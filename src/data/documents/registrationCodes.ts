import type { MoreCodesRequestStatus, RegistrationCodeFilters } from '../schema';
import type { RegistrationCode as RegistrationCodeRecord } from '../types';
import { RegistrationCode } from './fragments';
import { gql } from './gql';

export interface RegistrationCodesResponse {
  getRegistrationCodes: {
    __typename?: string;
    edges: { __typename?: string; node: RegistrationCodeRecord }[];
    moreCodesRequestStatus: MoreCodesRequestStatus | null;
  } | null;
}

export type RegistrationCodesVariables = { filters: RegistrationCodeFilters };

export const RegistrationCodes = gql<RegistrationCodesResponse, RegistrationCodesVariables>(
  `
  query RegistrationCodes($filters: RegistrationCodeFilters!) {
    getRegistrationCodes(filters: $filters) { edges { node { ...RegistrationCode } } moreCodesRequestStatus }
  }`,
  RegistrationCode,
);

export const RegistrationCodeClaim = gql<
  { claimRegistrationCode: RegistrationCodeRecord | null },
  { registrationCode: string }
>(
  `
  mutation ClaimRegistrationCode($registrationCode: ID!) {
    claimRegistrationCode(registrationCode: $registrationCode) { ...RegistrationCode }
  }`,
  RegistrationCode,
);

export const RegistrationCodeShare = gql<
  { shareRegistrationCode: RegistrationCodeRecord | null },
  { registrationCode: string }
>(
  `
  mutation ShareRegistrationCode($registrationCode: ID!) {
    shareRegistrationCode(registrationCode: $registrationCode) { ...RegistrationCode }
  }`,
  RegistrationCode,
);

export const RegistrationCodesRequestMore = gql<{
  requestMoreRegistrationCodes: MoreCodesRequestStatus | null;
}>('mutation RequestMoreRegistrationCodes { requestMoreRegistrationCodes }');

export const IsUnusedRegistrationCode = gql<
  { isUnusedRegistrationCode: boolean | null },
  { registrationCode: string }
>(`
  query IsUnusedRegistrationCode($registrationCode: ID!) { isUnusedRegistrationCode(id: $registrationCode) }
`);
