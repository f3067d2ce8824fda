import { shareAsync } from 'expo-sharing';
import { Linking } from 'react-native';
import schemes from './schemes.json';
import type { OtherApps } from './types';

/** React Native cannot query a package, only a URL scheme that the package handles. */
const SCHEMES = new Map(Object.entries(schemes));

export const otherApps: OtherApps = {
  isInstalled: (app) => Linking.canOpenURL(SCHEMES.get(app) ?? app),
  shareVideo: ({ uri, mimeType, dialogTitle }) =>
    // A library item can only be passed by Instagram's own URL.
    uri.startsWith('ph://')
      ? Linking.openURL(
          `instagram://library?LocalIdentifier=${encodeURIComponent(uri.slice('ph://'.length))}`,
        )
      : shareAsync(uri, { mimeType, dialogTitle }),
  openStorePage: (androidPackage) =>
    Linking.openURL(`market://details?id=${encodeURIComponent(androidPackage)}`),
};
