import { createContext, type ReactNode, useMemo } from 'react';
import type { StackConfig } from './stackenv';

/** Maps each `Config` field to its key in the stack configuration. */
const KEYS = {
  env: 'STACK_ENV',
  region: 'AWS_REGION',
  apiUrl: 'HALCYRA_API_URL',
  graphqlUrl: 'GRAPHQL_URL',
  publicGraphqlUrl: 'PUBLIC_GRAPHQL_URL',
  identityPoolId: 'AWS_IDENTITY_POOL_ID',
  userPoolId: 'AWS_USER_POOL_ID',
  userPoolWebClientId: 'AWS_USER_POOL_CLIENT_ID',
  userPoolDomain: 'COGNITO_USER_POOL_DOMAIN',
  webSpaceViewUrl: 'WEBSPACEVIEW_URL',
  internalWebSpaceViewUrl: 'INTERNAL_WEBSPACEVIEW_URL',
  typeformUrl: 'TYPEFORM_URL',
  debug: 'VESK_DEBUG',
  webSSOLinkSignIn: 'WEB_SSO_LINK_SIGN_IN',
  webSSOLinkSignOut: 'WEB_SSO_LINK_SIGN_OUT',
  appSSOLinkSignIn: 'APP_SSO_LINK_SIGN_IN',
  appSSOLinkSignOut: 'APP_SSO_LINK_SIGN_OUT',
  googleSSOwebClientId: 'GOOGLE_SSO_WEB_CLIENT_ID',
  googleSSOiosClientId: 'GOOGLE_SSO_IOS_CLIENT_ID',
} as const satisfies Record<string, keyof StackConfig>;

/** A field that the stack does not define is undefined. */
export type Config = { [Field in keyof typeof KEYS]: StackConfig[(typeof KEYS)[Field]] };

const fieldNames = Object.keys(KEYS) as (keyof Config)[];

const buildConfig = (value: (field: keyof Config) => unknown) =>
  Object.fromEntries(fieldNames.map((field) => [field, value(field)])) as Config;

export const ConfigContext = createContext<Config>(buildConfig((field) => (field === 'debug' ? false : '')));

export function ConfigContextContainer({ config, children }: { config: StackConfig; children?: ReactNode }) {
  const value = useMemo(() => buildConfig((field) => config[KEYS[field]]), [config]);
  return <ConfigContext value={value}>{children}</ConfigContext>;
}

/** A configuration for tests. */
export function createMockConfig(overrides: Record<string, unknown> = {}): Config {
  const mock: Partial<Record<keyof Config, string | boolean>> = {
    env: 'dev',
    region: 'us-east-1',
    apiUrl: 'https://api.example.com/',
    graphqlUrl: 'https://api.example.com/graphql',
    publicGraphqlUrl: 'https://api.example.com/graphql',
    identityPoolId: 'us-east-1:identity-pool',
    userPoolId: 'us-east-1_userpool1',
    userPoolWebClientId: 'client-id',
    userPoolDomain: 'auth.example.com',
    webSpaceViewUrl: 'https://view.example.com',
    internalWebSpaceViewUrl: 'https://internal.example.com',
    debug: true,
  };
  return buildConfig((field) => (Object.hasOwn(overrides, field) ? overrides[field] : (mock[field] ?? '')));
}
