import { getLogger } from '#/runtime/logging/getLogger';
import type { DeviceInfo } from '../types/DeviceInfo';

/** Returns the device parameters added to every event; empty without device info. */
export function formatDeviceParams(
  deviceInfo: DeviceInfo | undefined,
  eventName: string,
): Record<string, unknown> {
  if (!deviceInfo) {
    getLogger().info(`[A]VeskAnalytics formatDeviceParams missing deviceInfo for event :${eventName}`);
    return {};
  }
  return {
    OS: deviceInfo.OS,
    device_id: deviceInfo.deviceID,
    device_name: deviceInfo.deviceName,
    device_bundleID: deviceInfo.bundleID,
    device_version: deviceInfo.version,
    device_model: deviceInfo.model,
    device_systemName: deviceInfo.systemName,
    device_systemVersion: deviceInfo.systemVersion,
    device_userAgent: deviceInfo.userAgent,
    device_isEmulator: String(deviceInfo.isEmulator ?? false),
  };
}
