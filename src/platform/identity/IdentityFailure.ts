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
  // Not the user's fault, though their status is 400: the web application firewall, and functions of the user pool.
  ForbiddenException: 'unavailable',
  InvalidLambdaResponseException: 'unavailable',
  UnexpectedLambdaException: 'unavailable',
} as const;

export type IdentityFailureKind = (typeof KINDS)[keyof typeof KINDS] | 'network' | 'other';

const kindOf = new Map<unknown, IdentityFailureKind>(Object.entries(KINDS));

interface ErrorBody {
  __type?: string;
  message?: string;
}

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

  static from(status: number, { __type: type, message = '' }: ErrorBody): IdentityFailure {
    // The error code may have a namespace. Without a code the response is not the service's own.
    let kind = type === undefined ? 'network' : (kindOf.get(type.split('#').pop()) ?? 'other');
    if (status >= 500) kind = 'unavailable';
    if (kind === 'refused' && message.includes('expired')) kind = 'expired';
    return new IdentityFailure(kind, message || `HTTP status ${status}`);
  }
}
