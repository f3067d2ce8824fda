import {
  Accuracy,
  getForegroundPermissionsAsync,
  getLastKnownPositionAsync,
  type LocationObject,
  watchPositionAsync,
} from 'expo-location';
import { withTimeout } from '../withTimeout';
import type { Geolocation } from './types';

/** A GPS fix can take minutes indoors. */
const TIMEOUT_MS = 4000;
/** A position ends the search if it is this recent (milliseconds) and this accurate (metres). */
const LIMITS = { maxAge: 60_000, requiredAccuracy: 100 };

/** An iPhone needs ten seconds for a single position, but less than one for the first that it reports to a watcher. */
async function search(): Promise<LocationObject> {
  let latest: LocationObject | undefined;
  let found = () => {};
  const isFound = new Promise<void>((resolve) => {
    found = resolve;
  });
  const watch = watchPositionAsync(
    // Android's dialog for a location that is turned off would pause the app, and so end the recording that begins.
    { accuracy: Accuracy.High, distanceInterval: 0, mayShowUserSettingsDialog: false },
    (position) => {
      if (Date.now() - position.timestamp > LIMITS.maxAge) return;
      latest = position;
      if ((position.coords.accuracy ?? 0) <= LIMITS.requiredAccuracy) found();
    },
  );
  try {
    await withTimeout(Promise.all([watch, isFound]), TIMEOUT_MS);
  } catch (error) {
    // The user may have allowed only the approximate location.
    if (!latest) throw error;
  } finally {
    watch.then((subscription) => subscription.remove()).catch(() => {});
  }
  return latest as LocationObject;
}

export const geolocation: Geolocation = {
  async getCurrentPosition() {
    if (!(await getForegroundPermissionsAsync()).granted)
      throw new Error('Location permission is not granted.');
    // On some Android phones, the last known position never arrives.
    const lastKnown = await withTimeout(getLastKnownPositionAsync(LIMITS), TIMEOUT_MS);
    const { coords } = lastKnown ?? (await search());
    return { latitude: coords.latitude, longitude: coords.longitude };
  },
};
