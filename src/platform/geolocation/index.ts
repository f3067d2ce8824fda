import {
  Accuracy,
  getCurrentPositionAsync,
  getForegroundPermissionsAsync,
  getLastKnownPositionAsync,
} from 'expo-location';
import { withTimeout } from '../withTimeout';
import type { Geolocation } from './types';

/** A GPS fix can take minutes indoors. */
const TIMEOUT_MS = 4000;
/** A cached position is used if it is this recent (milliseconds) and this accurate (metres). */
const CACHE_LIMITS = { maxAge: 60_000, requiredAccuracy: 100 };

async function locate() {
  if (!(await getForegroundPermissionsAsync()).granted)
    throw new Error('Location permission is not granted.');
  const lastKnown = await getLastKnownPositionAsync(CACHE_LIMITS);
  // Android's dialog for a location that is turned off would pause the app, and so end the recording that begins.
  const request = { accuracy: Accuracy.High, mayShowUserSettingsDialog: false };
  const { coords } = lastKnown ?? (await getCurrentPositionAsync(request));
  return { latitude: coords.latitude, longitude: coords.longitude };
}

export const geolocation: Geolocation = { getCurrentPosition: () => withTimeout(locate(), TIMEOUT_MS) };
