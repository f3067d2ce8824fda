import { CombinedGraphQLErrors } from '@apollo/client/errors';
import { GraphQLErrorKinds } from '#/core/constants/names';
import type { Payload, UserError } from '../types';

export const GraphQLErrorType = {
  VALIDATION: 'VALIDATION',
  AUTHORIZATION: 'AUTHORIZATION',
  INTERNAL: GraphQLErrorKinds.INTERNAL,
} as const;

/** An entry of a response's `errors`. */
export interface ServiceError {
  message: string;
  errorType?: string;
  /** Set for internal errors. */
  errorMessage?: string;
  extensions?: { exception?: { errorType?: string } };
}

/** A displayable request failure: user errors or the underlying error. */
export type RequestError = UserError[] | Error | string | undefined;

/** Returns the GraphQL errors of the response; empty for network failures. */
export const getServiceErrors = (error: unknown): readonly ServiceError[] =>
  CombinedGraphQLErrors.is(error) ? (error.errors as readonly ServiceError[]) : [];

export function isInternal({ errorType, extensions }: ServiceError): boolean {
  return [errorType, extensions?.exception?.errorType].includes(GraphQLErrorType.INTERNAL);
}

/** An internal service error, as opposed to a rejected request. */
export class InternalServiceError extends Error {
  override readonly name = 'InternalServiceError';
  readonly statusCode = 500;
}

/** There was no response in time. The user has waited long enough, so the client does not repeat the request. */
export class RequestTimeout extends Error {
  override readonly name = 'RequestTimeout';
  override readonly message = 'The service did not respond in time.';
  readonly statusCode = 408;
}

/** On success `userErrors` may be missing or empty. */
export const hasUserErrors = (payload: Pick<Payload<unknown>, 'userErrors'> | null | undefined): boolean =>
  (payload?.userErrors?.length ?? 0) > 0;

/** Returns the payload's user errors if any, otherwise the request error. */
export const errorOf = (
  payload: Pick<Payload<unknown>, 'userErrors'> | null | undefined,
  error: Error | undefined,
): UserError[] | Error | undefined => (hasUserErrors(payload) ? (payload?.userErrors ?? undefined) : error);

const CAPTURE_CONTAINERS = ['SpaceByIDContainer'];

/** Returns the user-facing message for a failed request of the named container. */
export function getSanitizedMessageFromError(error: unknown, containerName: string): string {
  const [first] = getServiceErrors(error);
  const isCapture = CAPTURE_CONTAINERS.includes(containerName);
  if (first?.errorType === GraphQLErrorType.AUTHORIZATION) return 'Operation is not authorized';
  if (first && isCapture) return 'Capture not found';
  if (first?.errorType === GraphQLErrorType.VALIDATION) return 'Given input is invalid';
  return 'Uh oh! Something went wrong - please try again.';
}
