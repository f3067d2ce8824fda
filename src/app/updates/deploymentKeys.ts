import { settings } from '#/core/config/settings';

/** The update service has one deployment for each platform and channel. */
export const CODE_PUSH_DEPLOYMENT_KEYS = settings.updateKeys;

interface Build {
  os: string;
  debug: boolean;
  useCodePushStaging: boolean;
}

/** Returns the update deployment key for a build. */
export function getDeploymentKey({ os, debug, useCodePushStaging }: Build): string {
  const channel = debug ? 'DEV' : 'PROD';
  const keys = CODE_PUSH_DEPLOYMENT_KEYS[os === 'android' ? 'ANDROID' : 'IOS'];
  return keys[useCodePushStaging ? (`${channel}_STAGING` as const) : channel];
}
