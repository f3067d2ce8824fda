import { requestOrientation } from './requestOrientation';
import type { PermissionName, PermissionStatus, Permissions } from './types';

const STATUS: Record<PermissionState, PermissionStatus> = {
  granted: 'authorized',
  denied: 'denied',
  prompt: 'undetermined',
};

/** A browser has no such permissions. Its file dialog needs none, and "contacts" is granted on request. */
const UNSUPPORTED: ReadonlySet<PermissionName> = new Set(['photo', 'contacts']);
const granted = new Set<PermissionName>(['photo']);

/** What `getUserMedia` reports without a camera, depending on the browser. */
const NO_CAMERA: ReadonlySet<string> = new Set(['NotFoundError', 'OverconstrainedError']);

const NAMES = { camera: 'camera', location: 'geolocation', notification: 'notifications' };

async function check(name: PermissionName): Promise<PermissionStatus> {
  if (UNSUPPORTED.has(name)) return granted.has(name) ? 'authorized' : 'undetermined';
  try {
    const browserName = NAMES[name as keyof typeof NAMES] as globalThis.PermissionName;
    return STATUS[(await navigator.permissions.query({ name: browserName })).state];
  } catch {
    // Not every browser supports every name; the request then decides.
    return 'undetermined';
  }
}

async function promptUser(name: PermissionName): Promise<void> {
  if (name === 'camera') {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true });
    for (const track of stream.getTracks()) track.stop();
  } else if (name === 'location') {
    // Only the prompt matters, and a position can take forever. The timeout starts once the user has agreed.
    await new Promise<unknown>((resolve, reject) => {
      const onError = (error: GeolocationPositionError) =>
        error.code === error.PERMISSION_DENIED ? reject(error) : resolve(undefined);
      navigator.geolocation.getCurrentPosition(resolve, onError, { timeout: 0 });
    });
  } else if (name === 'notification' && (await Notification.requestPermission()) !== 'granted') {
    throw new Error('Notifications were refused');
  }
}

export const permissions: Permissions = {
  check,
  async request(name) {
    if (UNSUPPORTED.has(name)) {
      granted.add(name);
      return 'authorized';
    }
    // Before anything else is awaited: this must be part of the press that opens the camera.
    if (name === 'camera') await requestOrientation();
    // A page served over plain HTTP has no `mediaDevices`: treat it as a device without a camera.
    if (name === 'camera' && !navigator.mediaDevices) return 'authorized';
    try {
      await promptUser(name);
      return 'authorized';
    } catch (error) {
      // Without a camera a sample place is simulated, which needs no permission.
      if (name === 'camera' && NO_CAMERA.has((error as Error).name)) return 'authorized';
      const status = await check(name);
      return status === 'undetermined' ? 'denied' : status;
    }
  },
};
