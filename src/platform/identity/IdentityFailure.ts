const KINDS = {
  UsernameExistsException: 'exists',
  AliasExistsException: 'exists',
  UserNotFoundException: 'unknownUser',
  UserNotConfirmedException: 'unconfirmed',
  CodeMismatchException: 'wrongCode',
  ExpiredCodeException: 'expired',
  NotAuthorizedException: 'refused',
  TooManyFailedAttemptsException: 'tooManyWrongCodes',
  TooManyRequestsException: 'tooManyAttempts',
  LimitExceededException: 'tooManyAttempts',
  ThrottlingException: 'tooManyAttempts',
  InternalErrorException: 'unavailable',
  ServiceUnavailableException: 'unavailable',
  NetworkError: 'network',
} as const;

export type IdentityFailureKind = (typeof KINDS)[keyof typeof KINDS] | 'other';

const kindOf = new Map<unknown, IdentityFailureKind>(Object.entries(KINDS));

const TEMPORARY: readonly IdentityFailureKind[] = ['network', 'unavailable', 'tooManyAttempts'];

export class IdentityFailure extends Error {
  override readonly name = 'IdentityFailure';

  constructor(
    readonly kind: IdentityFailureKind,
    message: string,
  ) {
    super(message);
  }

  /** Whether the same request may succeed later. */
  get isTemporary(): boolean {
    return TEMPORARY.includes(this.kind);
  }

  static from(error: Error & { code?: unknown }): IdentityFailure {
    // An error without a code did not come from the service.
    let kind = error.code === undefined ? 'network' : (kindOf.get(error.code) ?? 'other');
    if (kind === 'refused' && error.message.includes('expired')) kind = 'expired';
    return new IdentityFailure(kind, error.message);
  }
}
