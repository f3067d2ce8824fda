/** Facts about the device. Each is null until it has been read. */
export interface DeviceFacts {
  /** True once every fact was read. */
  initialized: boolean;
  deviceID: string | null;
  deviceName: string | null;
  /** The device id again. */
  device: string | null;
  model: string | null;
  OS: string | null;
  systemName: string | null;
  systemVersion: string | null;
  userAgent: string | null;
  isEmulator: boolean | null;
  bundleID: string | null;
  version: string | null;
  buildNumber: string | null;
  iosDeviceType: string;
}
