import { Linking } from 'react-native';
import { vendorCalls } from '../vendors/vendorCalls';
import { readInvite, withInvite } from './inviteParameter';
import type { DeepLinks } from './types';

const logCall = vendorCalls.logger('Links');

// There is no link service yet, so a link is the page's own URL. The system passes it to the app, which finds the
// screen by its path. An app-only link has no such page and carries its target in the query.
export const deepLinks: DeepLinks = {
  subscribe(listener) {
    let isSubscribed = true;
    const deliver = (url: string | null) => {
      const params = readInvite(url ?? '');
      if (params && isSubscribed) listener({ params });
    };
    Linking.getInitialURL().then(deliver, (error) => listener({ error }));
    const subscription = Linking.addEventListener('url', ({ url }) => deliver(url));
    return () => {
      isSubscribed = false;
      subscription.remove();
    };
  },
  async createShortUrl(content, { $desktop_url: url, $deeplink_path: path, $android_url: fallback }) {
    logCall('short link', content.id);
    if (!url) throw new Error('A link needs the URL of a page');
    return path && !fallback ? withInvite(url, content.id, path) : url;
  },
};
