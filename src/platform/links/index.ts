import { Linking } from 'react-native';
import { LinkQueue } from './LinkQueue';
import type { Links } from './types';

const queue = new LinkQueue();

export const links: Links = {
  collect() {
    Linking.getInitialURL().then((url) => url && queue.push(url));
    Linking.addEventListener('url', ({ url }) => queue.push(url));
  },
  onUrl: (listener) => queue.subscribe(listener),
  open: (url) => Linking.openURL(url),
  openSettings: () => Linking.openSettings(),
};
