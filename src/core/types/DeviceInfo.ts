/** Information about the device. Each field is null until it has been read. */
export interface DeviceInfo {
  /** True once all fields have been read. */
  initialized: boolean;
  deviceID: string | null;
  deviceName: string | null;
  /** Same as `deviceID`. */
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
