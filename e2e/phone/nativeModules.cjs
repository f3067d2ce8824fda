/* Mocks for the native modules that jest-expo leaves empty. As in Expo Go, the AR module and the map are missing. */
const { jest } = require('@jest/globals');

jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);

// On a phone a missing module is null, not undefined.
require('react-native').NativeModules.OXLBridge = null;

const secrets = new Map();
const permission = async () => ({ granted: false, canAskAgain: true, status: 'undetermined' });
const cancelled = async () => ({ canceled: true, assets: null });

// Only the native side of these libraries is a double.
Object.assign(require('react-native').NativeModules.RNCNetInfo, {
  getCurrentState: jest.fn(async () => ({ type: 'wifi', isConnected: true, isInternetReachable: true })),
});
Object.assign(globalThis.expo.modules, {
  ExpoSecureStore: {
    getValueWithKeyAsync: async (key) => secrets.get(key) ?? null,
    setValueWithKeyAsync: async (value, key) => void secrets.set(key, value),
    deleteValueWithKeyAsync: async (key) => void secrets.delete(key),
  },
  ExponentImagePicker: {
    getCameraPermissionsAsync: jest.fn(permission),
    requestCameraPermissionsAsync: jest.fn(permission),
    getMediaLibraryPermissionsAsync: jest.fn(permission),
    requestMediaLibraryPermissionsAsync: jest.fn(permission),
    launchCameraAsync: jest.fn(cancelled),
    launchImageLibraryAsync: jest.fn(cancelled),
  },
  ExpoImageManipulator: {
    manipulate: jest.fn(() => ({
      renderAsync: async () => ({ saveAsync: async () => ({ base64: 'jpeg' }) }),
    })),
  },
  ExpoContacts: { getPermissionsAsync: jest.fn(permission), requestPermissionsAsync: jest.fn(permission) },
});

// The preset has its own double of this one.
Object.assign(require('expo-location/build/ExpoLocation').default, {
  getForegroundPermissionsAsync: jest.fn(permission),
  requestForegroundPermissionsAsync: jest.fn(permission),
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
  DateTimePickerAndroid: { open: jest.fn() },
}));

jest.mock('expo-notifications', () => ({
  getPermissionsAsync: jest.fn(permission),
  requestPermissionsAsync: jest.fn(permission),
  setNotificationHandler() {},
  getLastNotificationResponse: jest.fn(() => null),
  addNotificationResponseReceivedListener: jest.fn(() => ({ remove() {} })),
  DEFAULT_ACTION_IDENTIFIER: 'expo.modules.notifications.actions.DEFAULT',
}));

jest.mock('expo-application', () => ({
  applicationId: 'com.plenoro.app',
  nativeApplicationVersion: '1.0.0',
  nativeBuildVersion: '1',
  getAndroidId: () => '0123456789abcdef',
}));
