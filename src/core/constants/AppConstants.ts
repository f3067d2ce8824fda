export { ANALYTICS_EVENTS } from './ANALYTICS_EVENTS';
export { COPIES } from './COPIES';
export { ERRORS } from './ERRORS';
export { ANDROID_APP_STORE, IOS_APP_STORE, URL_DISCORD, URL_LEGAL } from './links';
export {
  authEvents,
  eventTypes,
  GraphQLErrorKinds,
  IDENTIFIERS,
  IDENTITY_PROVIDERS,
  SSO_PROVIDERS,
  signupStepFailedReason,
} from './names';
