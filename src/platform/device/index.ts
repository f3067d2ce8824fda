import * as Application from 'expo-application';
import * as Expo from 'expo-device';
import { getLocales } from 'expo-localization';
import { Platform } from 'react-native';
import type { Device } from './types';

export const device: Device = {
  os: Platform.OS === 'ios' ? 'ios' : 'android',
  osVersion: Platform.Version,
  name: () => Expo.deviceName ?? '',
  model: () => Expo.modelName ?? '',
  systemName: () => Expo.osName ?? '',
  systemVersion: () => Expo.osVersion ?? '',
  id: async () =>
    Platform.OS === 'ios' ? ((await Application.getIosIdForVendorAsync()) ?? '') : Application.getAndroidId(),
  userAgent: async () => '',
  isEmulator: async () => !Expo.isDevice,
  bundleID: () => Application.applicationId ?? '',
  appVersion: () => Application.nativeApplicationVersion ?? '',
  buildNumber: () => Application.nativeBuildVersion ?? '',
  country: () => getLocales()[0].regionCode ?? '',
};
