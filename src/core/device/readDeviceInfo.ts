/*
 * Gathers what the platform reports about the device and the app into one record; if one of the
 * awaited reads rejects, the whole call rejects.
 */
import { device } from '#/platform/device';
import type { DeviceInfo } from '../types/DeviceInfo';

export async function readDeviceInfo(): Promise<DeviceInfo> {
  // Read once, because the same id fills both `deviceID` and `device`.
  const deviceID = await device.id();
  return {
    initialized: true,
    deviceID,
    deviceName: device.name(),
    device: deviceID,
    model: device.model(),
    OS: device.os,
    systemName: device.systemName(),
    systemVersion: device.systemVersion(),
    userAgent: await device.userAgent(),
    isEmulator: await device.isEmulator(),
    bundleID: device.bundleID(),
    version: device.appVersion(),
    buildNumber: device.buildNumber(),
    iosDeviceType: String(device.osVersion).startsWith('11.3') ? 'AppleiPhoneHD' : 'AppleiPhone',
  };
}
