/* Mocks for the native modules that jest-expo leaves empty. As in Expo Go, the AR module and the map are missing. */
const { jest } = require('@jest/globals');

jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);
jest.mock('@react-native-community/netinfo', () =>
  require('@react-native-community/netinfo/jest/netinfo-mock'),
);

jest.mock('expo-secure-store', () => {
  const values = new Map();
  return {
    getItemAsync: async (key) => values.get(key) ?? null,
    setItemAsync: async (key, value) => void values.set(key, value),
    deleteItemAsync: async (key) => void values.delete(key),
  };
});

jest.mock('expo-crypto', () => {
  const crypto = require('node:crypto');
  return {
    CryptoDigestAlgorithm: { SHA256: 'sha256' },
    randomUUID: () => crypto.randomUUID(),
    digestStringAsync: async (algorithm, text) => crypto.createHash(algorithm).update(text).digest('hex'),
  };
});

jest.mock('expo-localization', () => ({ getLocales: () => [{ languageTag: 'en-US', regionCode: 'US' }] }));

jest.mock('expo-video', () => {
  const { useState } = require('react');
  const createPlayer = () => ({ play() {}, pause() {}, addListener: () => ({ remove() {} }) });
  return { VideoView: 'VideoView', useVideoPlayer: () => useState(createPlayer)[0] };
});

jest.mock('react-native-webview', () => ({ WebView: 'WebView' }));

jest.mock('@react-native-community/datetimepicker', () => ({
  default: 'DateTimePicker',
  DateTimePickerAndroid: {},
}));

jest.mock('react-native-safe-area-context', () => ({
  initialWindowMetrics: { insets: { top: 24, bottom: 48, left: 0, right: 0 } },
}));

jest.mock('expo-notifications', () => {
  const permission = async () => ({ granted: false, canAskAgain: true, status: 'undetermined' });
  return {
    getPermissionsAsync: permission,
    requestPermissionsAsync: permission,
    setNotificationHandler() {},
    getLastNotificationResponse: () => null,
    addNotificationResponseReceivedListener: () => ({ remove() {} }),
  };
});

jest.mock('expo-application', () => ({
  applicationId: 'com.plenoro.app',
  nativeApplicationVersion: '1.0.0',
  nativeBuildVersion: '1',
  getAndroidId: () => '0123456789abcdef',
}));
