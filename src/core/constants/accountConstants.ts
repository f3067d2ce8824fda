const keyMirror = <const Names extends string>(...names: Names[]) =>
  Object.fromEntries(names.map((name) => [name, name])) as { readonly [Name in Names]: Name };

/** The screens for users who are signed out. */
export const AUTH_SCREENS = keyMirror(
  'LANDING',
  'LOGIN',
  'SIGNUP',
  'SIGNUP_SUCCESS',
  'SIGNUP_FAIL',
  'TERMS_CONDITIONS',
  'DELETED',
  'ONBOARDING',
);

export const SIGNUP_SCREENS = keyMirror(
  'WHITELIST',
  'FIRST_NAME',
  'LAST_NAME',
  'PASSWORD',
  'CODE',
  'BIRTHDAY',
  'NICKNAME',
  'FAIL',
  'PHONE_EMAIL',
  'USER_INFO',
);

export const SIGN_UP_SCREEN_ORDER = [
  'WHITELIST',
  'BIRTHDAY',
  'CODE',
  'FIRST_NAME',
  'LAST_NAME',
  'NICKNAME',
  'PHONE_EMAIL',
  'USER_INFO',
] as const;

/** The sign-up form fields. */
export const FIELDS = {
  FIRST_NAME: 'firstName',
  LAST_NAME: 'lastName',
  PHONE: 'phoneNumber',
  PASSWORD: 'password',
  CODE: 'code',
  BIRTHDAY: 'birthday',
  NICKNAME: 'username',
  PICTURE: 'profileUrl',
  WHITELIST: 'whitelistCode',
  EVENT_CODE: 'eventCode',
  EMAIL: 'email',
  MARKETING_OPT_IN: 'marketingOptIn',
} as const;

export const NETWORK_STATES = keyMirror('ONLINE', 'OFFLINE', 'UNSTABLE', 'FAILED');
export type NetworkState = keyof typeof NETWORK_STATES;

/** The user id in offline mode. */
export const OFFLINE_USER_ID = 'OFFLINE_USER_ID';
