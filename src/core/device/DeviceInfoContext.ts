import { createContext } from 'react';
import type { DeviceInfo } from '../types/DeviceInfo';

export const deviceInfoContextInitialValue: DeviceInfo = {
  initialized: false,
  deviceID: null,
  deviceName: null,
  device: null,
  model: null,
  OS: null,
  systemName: null,
  systemVersion: null,
  userAgent: null,
  isEmulator: null,
  bundleID: null,
  version: null,
  buildNumber: null,
  iosDeviceType: 'AppleiPhone',
};

export const DeviceInfoContext = createContext(deviceInfoContextInitialValue);
