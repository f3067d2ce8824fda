import { createContext } from 'react';
import type { DeviceFacts } from '../types/DeviceFacts';

export const deviceInfoContextInitialValue: DeviceFacts = {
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
