import { Linking } from 'react-native';
import type { Links } from './types';

let given = false;

export const links: Links = {
  async initialUrl() {
    if (given) return undefined;
    given = true;
    return (await Linking.getInitialURL()) ?? undefined;
  },
  onUrl(listener) {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
  open: (url) => Linking.openURL(url),
  openSettings: () => Linking.openSettings(),
};
