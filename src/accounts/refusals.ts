import { ERRORS } from '#/core/constants/ERRORS';
import { authEvents, GraphQLErrorKinds, SSO_PROVIDERS } from '#/core/constants/names';
import { IdentityFailure, type IdentityFailureKind } from '#/platform/identity/IdentityFailure';

/** The action offered after an error, besides retrying. */
export type WayOn = 'LOG_IN' | 'SIGN_UP' | 'NEW_CODE';

/** A failed step, with a message for the user. */
export class Refusal extends Error {
  override readonly name = 'Refusal';

  constructor(
    message: string,
    readonly wayOn?: WayOn,
    readonly kind?: IdentityFailureKind,
  ) {
    super(message);
  }
}

type Texts = Partial<Record<IdentityFailureKind, string | [text: string, wayOn: WayOn]>> & { other: string };

const TOO_MANY_CODES = 'You have asked for many codes. Please wait a few minutes, then try again.';

const ALWAYS = { network: ERRORS.NO_INTERNET_CONNECTION, tooManyAttempts: TOO_MANY_CODES };

/** Error messages for the phone or email step. */
export const SIGN_UP_TEXTS: Texts = {
  ...ALWAYS,
  exists: [ERRORS.SIGNUP_ACCOUNT_EXISTS, 'LOG_IN'],
  other: ERRORS.SIGNUP_WIRES_CROSSED_ERROR,
};

/** Error messages for the code step. */
export const CODE_TEXTS: Texts = {
  ...ALWAYS,
  wrongCode: ERRORS.SIGNUP_INVALID_CODE,
  expired: [ERRORS.EXPIRED_TOKEN, 'NEW_CODE'],
  refused: [ERRORS.TOO_MANY_ATTEMPTS, 'NEW_CODE'],
  tooManyAttempts: [ERRORS.TOO_MANY_ATTEMPTS, 'NEW_CODE'],
  other: ERRORS.SIGNUP_SERVER_ERROR,
};

export const NEW_CODE_TEXTS: Texts = { ...ALWAYS, other: ERRORS.SIGNUP_SERVER_ERROR };

export const logInTexts = (isEmail: boolean): Texts => ({
  ...ALWAYS,
  unknownUser: [isEmail ? ERRORS.LOGIN_NOT_EXIST_EMAIL_ERROR : ERRORS.LOGIN_NOT_EXIST_PHONE_ERROR, 'SIGN_UP'],
  other: ERRORS.SIGNUP_SOMETHING_WENT_WRONG,
});

/** Only the error message tells which single-sign-on provider owns the account. */
function existingProvider(message: string): string | undefined {
  if (!message.includes(authEvents.EXISTING_USER_EMAIL_ERROR)) return undefined;
  return SSO_PROVIDERS.find((provider) => message.toLowerCase().includes(provider.toLowerCase()));
}

function kindOf(error: unknown): IdentityFailureKind {
  if (error instanceof IdentityFailure) return error.kind;
  // A network failure surfaces as a TypeError.
  const isOffline = error instanceof Error && error.message === GraphQLErrorKinds.OFFLINE_MODE;
  return isOffline || error instanceof TypeError ? 'network' : 'other';
}

/** Converts any error of a step into a message for the user. */
export function refusalOf(error: unknown, texts: Texts): Refusal {
  if (error instanceof Refusal) return error;
  const provider = error instanceof Error && existingProvider(error.message);
  if (provider) return new Refusal(ERRORS.SIGNUP_ACCOUNT_EXISTS_SSO(provider));
  const kind = kindOf(error);
  const [text, wayOn] = [texts[kind] ?? texts.other].flat() as [string, WayOn?];
  return new Refusal(text, wayOn, kind);
}
