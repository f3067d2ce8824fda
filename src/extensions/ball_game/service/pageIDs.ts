import { WebViewInjector } from '#/app/webview/WebViewInjector';
import { readClaims } from '#/platform/identity/readClaims';
import { page } from '#/platform/page';

/** Returns a value of the page's query as it is written there, without percent-decoding. @public */
export function getQueryStringValueFor(key: string): string | null {
  for (const parameter of page.search.replace(/^\?/, '').split('&')) {
    const [name, value] = parameter.split('=');
    if (name === key) return value ?? null;
  }
  return null;
}

export function getUserID(): string | null {
  return getQueryStringValueFor('userID') || getQueryStringValueFor('user_id');
}

export function getChannelID(): string | null {
  return getQueryStringValueFor('channelID') || getQueryStringValueFor('channel_id');
}

/** Returns the user who is signed in to the app that hosts the page, or "" in a page that was opened directly. */
export function getAppUserID(): string {
  const token = new WebViewInjector().get('Authorization');
  return typeof token === 'string' && token ? String(readClaims(token).sub) : '';
}
