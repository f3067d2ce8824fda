import type { Environment } from './types';

interface Globals {
  navigator?: { product?: string };
  document?: object;
  location?: { search?: string };
  ReactNativeWebView?: object;
}

const globals = globalThis as Globals;

export const environment: Environment = {
  isNativeApp: () => globals.navigator?.product === 'ReactNative',
  isWebView: () => globals.document !== undefined,
  isWebViewUnderNativeApp: () => environment.isWebView() && globals.ReactNativeWebView !== undefined,
  isDevelopment: () => !environment.isNativeApp() && (globals.location?.search?.includes('debug=1') ?? false),
};
