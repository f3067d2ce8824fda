import { withTimeout } from '../withTimeout';
import type { Geolocation, Position } from './types';

/** A GPS fix can take minutes indoors. */
const TIMEOUT_MS = 4000;
const MAX_AGE_MS = 60_000;

async function locate(): Promise<Position> {
  // Safari reports "prompt" even after the user has agreed, so only the request can tell.
  const { coords } = await new Promise<GeolocationPosition>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, { maximumAge: MAX_AGE_MS });
  });
  return { latitude: coords.latitude, longitude: coords.longitude };
}

export const geolocation: Geolocation = { getCurrentPosition: () => withTimeout(locate(), TIMEOUT_MS) };
