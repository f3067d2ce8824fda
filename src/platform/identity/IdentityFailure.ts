const KINDS = {
  UsernameExistsException: 'exists',
  AliasExistsException: 'exists',
  UserNotFoundException: 'unknownUser',
  UserNotConfirmedException: 'unconfirmed',
  CodeMismatchException: 'wrongCode',
  ExpiredCodeException: 'expired',
  NotAuthorizedException: 'refused',
  TooManyFailedAttemptsException: 'tooManyAttempts',
  TooManyRequestsException: 'tooManyAttempts',
  LimitExceededException: 'tooManyAttempts',
  NetworkError: 'network',
} as const;

export type IdentityFailureKind = (typeof KINDS)[keyof typeof KINDS] | 'other';

const kindOf = new Map<unknown, IdentityFailureKind>(Object.entries(KINDS));

export class IdentityFailure extends Error {
  override readonly name = 'IdentityFailure';

  constructor(
    readonly kind: IdentityFailureKind,
    message: string,
  ) {
    super(message);
  }

  static from(error: Error & { code?: unknown }): IdentityFailure {
    // An error without a code did not come from the service.
    let kind = error.code === undefined ? 'network' : (kindOf.get(error.code) ?? 'other');
    if (kind === 'refused' && error.message.includes('expired')) kind = 'expired';
    return new IdentityFailure(kind, error.message);
  }
}
