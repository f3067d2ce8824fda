import { settings } from './settings';

export type StackName = 'dev' | 'demo' | 'prod1';

const APNS_CHANNEL_TYPES = { dev: 'APNS', demo: 'APNS_SANDBOX', prod1: 'APNS' };
const LOGGING_LEVELS = { dev: 'debug', prod1: 'error' };
const APP_SCHEMES = { dev: 'veskdevelop', prod1: 'vesk' };

/** The demo stack has no sign-in pages or reporting services of its own. */
const isFullStack = (stack: StackName): stack is 'dev' | 'prod1' => stack !== 'demo';

const backendConfig = (stack: StackName) => ({
  STACK_ENV: stack,
  HALCYRA_API_URL: settings.apiUrl,
  AWS_REGION: settings.region,
  AWS_IDENTITY_POOL_ID: settings.identityPoolId,
  AWS_USER_POOL_ID: settings.userPoolId,
  AWS_USER_POOL_CLIENT_ID: settings.userPoolClientId,
  GRAPHQL_URL: settings.graphqlUrl,
  PUBLIC_GRAPHQL_URL: settings.graphqlUrl,
  GRAPHQL_SERVER_URL: settings.graphqlUrl,
  S3_BUCKET: settings.bucket,
  ...(isFullStack(stack) && {
    COGNITO_USER_POOL_DOMAIN: settings.userPoolDomain,
    WEB_SSO_LINK_SIGN_IN: `${settings.website}/login_sso`,
    WEB_SSO_LINK_SIGN_OUT: `${settings.website}/logout_sso`,
    AUTH_DOMAIN: settings.authDomain,
  }),
});

function appConfig(stack: StackName) {
  if (stack === 'dev' && settings.webSpaceViewUrl.endsWith('/')) {
    throw new Error('WEBSPACEVIEW_URL cannot have a slash at the end of it');
  }
  return {
    STACK_ENV: stack,
    VESK_DEBUG: stack !== 'prod1',
    AWS_PINPOINT_APP_ID: settings.pinpointAppId,
    LAUNCH_DARKLY_MOBILE_KEY: settings.launchDarklyMobileKey,
    LAUNCH_DARKLY_CLIENT_ID: settings.launchDarklyClientId,
    APNS_CHANNEL_TYPE: APNS_CHANNEL_TYPES[stack],
    GCM_CHANNEL_TYPE: 'GCM',
    TYPEFORM_URL: settings.surveyUrl,
    WEBSPACEVIEW_URL: settings.webSpaceViewUrl,
    MUX_URL: settings.streamUrl,
    ...(isFullStack(stack) && {
      INTERNAL_WEBSPACEVIEW_URL: settings.internalWebSpaceViewUrl,
      INSTABUG_KEY: settings.instabugKey,
      BUGSNAG_NATIVE_KEY: settings.bugsnagNativeKey,
      BUGSNAG_WEB_KEY: settings.bugsnagWebKey,
      APP_BRANCH_LINK: settings.branchLink,
      SEGMENT_ANALYTICS_KEY: settings.segmentKey,
      LOGGING_LEVEL: LOGGING_LEVELS[stack],
      APP_SSO_LINK_SIGN_IN: `${APP_SCHEMES[stack]}://login`,
      APP_SSO_LINK_SIGN_OUT: `${APP_SCHEMES[stack]}://logout`,
      GOOGLE_SSO_WEB_CLIENT_ID: settings.googleWebClientId,
      GOOGLE_SSO_IOS_CLIENT_ID: settings.googleIosClientId,
    }),
  };
}

export type StackConfig = ReturnType<typeof appConfig> & ReturnType<typeof backendConfig>;

const createStackConfig = (stack: StackName): StackConfig => ({
  ...appConfig(stack),
  ...backendConfig(stack),
});

/**
 * The configuration per server stack. A build targets one deployment, so hosts and keys are the same in all three.
 */
export const stackenv: Record<StackName, StackConfig> = {
  dev: createStackConfig('dev'),
  demo: createStackConfig('demo'),
  prod1: createStackConfig('prod1'),
};

/** The active configuration. */
export const AppConfig: StackConfig = { ...stackenv.prod1 };
