import { getLogger } from '#/runtime/logging/getLogger';
import type { DeviceFacts } from '../types/DeviceFacts';

/** Returns the device parameters added to every event; empty without device facts. */
export function formatDeviceParams(
  facts: DeviceFacts | undefined,
  eventName: string,
): Record<string, unknown> {
  if (!facts) {
    getLogger().info(`[A]VeskAnalytics formatDeviceParams missing deviceInfo for event :${eventName}`);
    return {};
  }
  return {
    OS: facts.OS,
    device_id: facts.deviceID,
    device_name: facts.deviceName,
    device_bundleID: facts.bundleID,
    device_version: facts.version,
    device_model: facts.model,
    device_systemName: facts.systemName,
    device_systemVersion: facts.systemVersion,
    device_userAgent: facts.userAgent,
    device_isEmulator: String(facts.isEmulator ?? false),
  };
}
