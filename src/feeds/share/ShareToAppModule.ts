export { type ShareToApp, ShareToAppController, useShareToApp } from './ShareToAppController';
export {
  createAppLinkURI,
  SHARE_APP_BASE_URIS,
  SHARE_APP_PACKAGES,
  SHARE_APPS,
  SHARE_APPS_DEEPLINK_ONLY,
  type ShareApp,
} from './shareTargets';
