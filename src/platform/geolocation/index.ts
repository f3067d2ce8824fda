import {
  Accuracy,
  getCurrentPositionAsync,
  getForegroundPermissionsAsync,
  getLastKnownPositionAsync,
} from 'expo-location';
import { inTime } from './timeLimit';
import type { Geolocation } from './types';

/** A cached position is used if it is this recent (milliseconds) and this accurate (metres). */
const FRESH = { maxAge: 60_000, requiredAccuracy: 100 };

async function find() {
  if (!(await getForegroundPermissionsAsync()).granted) throw new Error('The position is not to be known.');
  const known = await getLastKnownPositionAsync(FRESH);
  const { coords } = known ?? (await getCurrentPositionAsync({ accuracy: Accuracy.High }));
  return { latitude: coords.latitude, longitude: coords.longitude };
}

export const geolocation: Geolocation = { getCurrentPosition: () => inTime(find()) };
