/** The types of the messages that pages post to the app. */
export const eventTypes = {
  REPUBLISHABLE_EVENT_TYPE: 'make_republishable',
  ANALYTICS_EVENT_TYPE: 'vesk_analytics',
} as const;

/** The error messages of failed GraphQL requests. */
export const GraphQLErrorKinds = {
  OFFLINE_MODE: 'OFFLINE_MODE',
  INTERNAL: 'INTERNAL',
} as const;

/** Event and error names of the identity library. */
export const authEvents = {
  EXISTING_USER_EMAIL_ERROR: 'EmailExistsError',
  ON_AUTH_CODE_RESPONSE: 'codeFlow',
  SIGNIN_FAILURE: 'signIn_failure',
  HOSTEDUI_FAILURE: 'cognitoHostedUI_failure',
  CUSTOM_FAILURE: 'customState_failure',
  CUSTOM_SSO_CHANNEL: 'auth_sso',
  CUSTOM_SSO_FETCH_IDP: 'sso_idp_fetch',
  CUSTOM_SSO_ERROR: 'sso_auth_error',
  ACCOUNT_DELETE_FEEDBACK: 'create_account_abort',
} as const;

export const signupStepFailedReason = { CANCELED_BY_USER: 'canceled_by_user' } as const;

export const IDENTIFIERS = {
  /** The kinds of files that a space offers for download, in the order in which they are shown. */
  ATTACHMENTS: ['dense-ply', 'gltf-zip', 'obj-zip'],
} as const;

/** Provider names that may appear in an "account exists" error. */
export const SSO_PROVIDERS = ['Google', 'Apple', 'Facebook'] as const;

/** The providers that issue user tokens. */
export const IDENTITY_PROVIDERS = { COGNITO: 'COGNITO', GOOGLE: 'GOOGLE' } as const;

/** The store key of the provider that signed the user in. */
export const TOKEN_PROVIDER_KEY = 'TOKEN_PROVIDER';

/** The store key of the signed-in user's id. */
export const USER_ID_KEY = 'USER_ID';

/** The flows of the overlay over a space. @public */
export const HudFlows = {
  BROWSE: 'Browse',
  SUBJECT: 'Subject',
  FRAME: 'Frame',
  ANNOTATION: 'Annotation',
  SUBMIT_POST: 'SubmitPost',
  LOBBY: 'Lobby',
  VIEW: 'View',
} as const;

/** The initial span of a map, in degrees. @public */
export const LATITUDE_DELTA = 0.003;
/** @public */
export const LONGITUDE_DELTA = 0.001;
