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
