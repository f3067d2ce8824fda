import { settings } from '#/core/config/settings';

export const SHARE_APPS = {
  TWITTER: 'twitter',
  WHATSAPP: 'whatsapp',
  MESSENGER: 'messenger',
  INSTAGRAM: 'instagram',
  /** SMS. */
  TEXT: 'text',
} as const;

export type ShareApp = (typeof SHARE_APPS)[keyof typeof SHARE_APPS];

/** These get the bare link; the others get the whole message. */
export const SHARE_APPS_DEEPLINK_ONLY: readonly ShareApp[] = [SHARE_APPS.TWITTER, SHARE_APPS.MESSENGER];

/** What identifies an installed app: a URL scheme on iOS, a package on Android. */
export const SHARE_APP_PACKAGES = {
  IOS: { MESSENGER: 'fb-messenger-api://', WHATSAPP: 'whatsapp://', INSTAGRAM: 'instagram://' },
  ANDROID: { MESSENGER: 'com.facebook.orca', WHATSAPP: 'com.whatsapp', INSTAGRAM: 'com.instagram.android' },
} as const;

export const SHARE_APP_BASE_URIS: Partial<Record<ShareApp, string>> = {
  twitter: settings.tweetIntentUrl,
  whatsapp: 'whatsapp://send',
  messenger: 'fb-messenger://share',
  text: 'sms:',
};

/** RFC 3986 also reserves five characters that `encodeURIComponent` leaves alone. */
const encode = (value: string) =>
  encodeURIComponent(value).replace(
    /[!'()*]/g,
    (char) => `%${char.charCodeAt(0).toString(16).toUpperCase()}`,
  );

export const encodeQuery = (parameters: Record<string, string>): string =>
  Object.entries(parameters)
    .map(([key, value]) => `${encode(key)}=${encode(value)}`)
    .join('&');

/** Returns the URL of an app's compose screen, or undefined for an app that has none. */
export function createAppLinkURI(
  isAndroid: boolean,
  platform: ShareApp,
  link: string,
  message: string,
  extraParams?: Record<string, string> | null,
): string | undefined {
  const base = SHARE_APP_BASE_URIS[platform];
  if (!base) return undefined;
  const text = SHARE_APPS_DEEPLINK_ONLY.includes(platform) ? link : message;
  const parameters: Partial<Record<ShareApp, Record<string, string>>> = {
    twitter: { source: 'webclient', text },
    messenger: { link: text },
    whatsapp: { text },
    text: isAndroid ? { body: text, addresses: 'null' } : { body: text },
  };
  const separator = platform === SHARE_APPS.TEXT && !isAndroid ? '&' : '?';
  return base + separator + encodeQuery({ ...extraParams, ...parameters[platform] });
}
