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
    // Without a code it was not the service that answered.
    let kind = error.code === undefined ? 'network' : (kindOf.get(error.code) ?? 'other');
    if (kind === 'refused' && error.message.includes('expired')) kind = 'expired';
    return new IdentityFailure(kind, error.message);
  }
}
