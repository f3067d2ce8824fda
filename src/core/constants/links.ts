import { settings } from '../config/settings';

export const URL_LEGAL = {
  PRIVACY: settings.privacyUrl,
  TERMS: settings.termsUrl,
  COMMUNITY: settings.communityGuidelinesUrl,
  NOTICE: settings.noticeUrl,
};

function storeListing(url: string, parameters: Record<string, string>): string {
  const query = new URLSearchParams(parameters);
  if (settings.storeMatchId) query.set('_branch_match_id', settings.storeMatchId);
  return `${url}${url.includes('?') ? '&' : '?'}${query}`;
}

export const ANDROID_APP_STORE = storeListing(settings.androidStoreUrl, { hl: 'en_US' });
export const IOS_APP_STORE = storeListing(settings.iosStoreUrl, { mt: '8' });

export const URL_DISCORD = settings.communityUrl;
