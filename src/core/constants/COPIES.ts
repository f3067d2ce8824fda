import { settings } from '../config/settings';

const ATTACHMENT_LABELS = new Map([
  ['gltf-zip', 'GLTF 3D Mesh'],
  ['obj-zip', 'OBJ 3D Mesh'],
  ['dense-ply', 'PLY Point Cloud'],
]);

/** User-facing strings. */
export const COPIES = {
  SIGNUP_BIRTHDAY_TITLE: 'When is your birthday?',
  SIGNUP_BIRTHDAY_PLACEHOLDER: 'Your birthday',
  SIGNUP_BIRTHDAY_EXPLANATION:
    'Used to protect children. Birthday will not be shared or shown publicly. Search for “COPPA” to learn more. ',
  SIGNUP_PHONE_EMAIL_EXPLANATION: 'We will send you a code, so that nobody else can use your account.',
  SIGNUP_PHONE_MARKETING_TEXT: 'May we text you now and then about new places and features?',
  SIGNUP_EMAIL_MARKETING_TEXT: 'May we email you now and then about new places and features?',
  SIGNUP_FIRST_NAME_TITLE: 'What is your first name?',
  SIGNUP_LAST_NAME_TITLE: 'And your last name?',
  SIGNUP_FIRST_NAME_PLACEHOLDER: 'First name',
  SIGNUP_LAST_NAME_PLACEHOLDER: 'Last name',
  SIGNUP_CODE_EXPLANATION: 'It can take a minute to arrive.',
  SIGNUP_CODE_SUBTITLE_PREFIX: 'Enter code sent to ',
  SIGNUP_CODE_PLACEHOLDER: '6 digit code',
  SIGNUP_CODE_PHONE_BLURB: 'Your code is on its way. Have a look at your messages.',
  SIGNUP_CODE_EMAIL_BLURB: 'Your code is on its way. Have a look at your inbox, and at the spam folder too.',
  SIGNUP_MARKETING_SUBSCRIBE: 'Yes! Count me in! ',
  SIGNUP_NICKNAME_TITLE: 'Choose a username',
  SIGNUP_NICKNAME_PLACEHOLDER: 'Username',
  SIGNUP_NEXT: 'Next',
  SIGNUP_COMPLETE: 'All done',
  SIGNUP_RESEND_CODE: 'Send a new code',
  SIGNUP_RESEND_CODE_SMALL: 'No code yet? Send a new one',
  SIGNUP_NICKNAME_PLACEHOLDER_NEW: 'Choose a username',
  SIGNUP_FIRSTNAME_PLACEHOLDER_NEW: 'Your name',
  SIGNUP_DOWNLOAD_APP_TITLE: 'Welcome to Plenoro',
  SIGNUP_DOWNLOAD_APP_BLURB: 'Get the app on your phone to capture the places you love.',
  SIGNUP_DOWNLOAD_APP: 'Get the app',
  SIGNUP_DOWNLOAD_CLOSE: 'Maybe later',

  LOGIN_HEADER_TITLE: 'Welcome back',
  LOGIN_PHONE_SELECT: 'Phone',
  LOGIN_EMAIL_SELECT: 'Email',
  LOGIN_PLACEHOLDER: 'Phone number or email',
  LOGIN_PHONE_HINT_MESSAGE: 'We will text you a code to log in with. No password needed.',
  LOGIN_EMAIL_HINT_MESSAGE: 'We will email you a code to log in with. No password needed.',
  LOGIN_GOOGLE: 'Continue with Google',
  PASSCODE_TEXT: 'Enter the code we sent you',
  PASSCODE_PLACEHOLDER: '6 digit code',
  PASSCODE_RESEND_BUTTON: 'Send a new code',
  PASSCODE_LOGIN_BUTTON: 'Log in',

  ONLY_ONE_REASON: 'Please select (1) reason only',
  TRY_TO_IMPROVE: 'We are always trying to improve. Let us know why you are leaving before you delete.',
  SELECT_ONE: 'Select one that apply',
  PLEASE_EXPLAIN: 'Please explain in detail here...',
  TO_CONTINUE:
    'To continue, please confirm you would like your account to be deleted and to no longer appear in Plenoro app.',
  ONCE_YOU_DELETE:
    'Once you delete your account, this action cannot be undone and you will not be able to recover your captures.',
  ERROR_DELETING: `Error deleting your account. Please email support to have your account deleted: ${settings.supportEmail}`,

  SHARE_COPIED_TO_CLIPBOARD: 'COPIED TO CLIPBOARD',
  SHARE_SUCCESSFULL_DOWNLOAD: 'DOWNLOAD SUCCESSFUL',
  MESH_WARNING_OWNED_SPACE_ONLY: 'ONLY AVAILABLE ON YOUR OWN SPACES',
  MESH_SHARE_CONTAINER_TITLE: 'Download 3D Mesh',
  MESH_SHARE_CONTAINER_DESCRIPTION: 'Send link to yourself or others to begin 3D mesh download.',
  MESH_SHARE_AVAILABLE_BUTTON_NAME: 'SEND LINK',
  MESH_SHARE_UNAVAILABLE_BUTTON_NAME: 'UNAVAILABLE',
  /** Returns the label of an attachment type. */
  MESH_GET_ATTACHMENT_COPY_FROM_KEY: (kind: string): string => ATTACHMENT_LABELS.get(kind) ?? '',

  NO_INTERNET_MESSAGE: 'Retry connection',
  NO_INTERNET_TRY_OFFLINE_MESSAGE: 'Retry connection or check out Offline Mode to scan offline.',

  SPACE_EDIT_DEFAULT_POI_NAME: 'Location',
  LOGIN_NEW_FEATURE: 'Log in to try what is new',
  JOIN_PLENORO: 'Join the Plenoro Community to Continue',
  ANNOUNCEMENT_OKAY: 'OKAY',
  ANNOUNCEMENT_LEARN_MORE: 'Learn More',
};
