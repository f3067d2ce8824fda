import { Linking } from 'react-native';
import type { Links } from './types';
import { WaitingLinks } from './WaitingLinks';

const arrived = new WaitingLinks();

export const links: Links = {
  collect() {
    Linking.getInitialURL().then((url) => url && arrived.arrive(url));
    Linking.addEventListener('url', ({ url }) => arrived.arrive(url));
  },
  onUrl: (listener) => arrived.follow(listener),
  open: (url) => Linking.openURL(url),
  openSettings: () => Linking.openSettings(),
};
