import { inTime } from './timeLimit';
import type { Geolocation, Position } from './types';

const FRESH_MS = 60_000;

async function find(): Promise<Position> {
  const { state } = await navigator.permissions.query({ name: 'geolocation' });
  if (state !== 'granted') throw new Error('The position is not to be known.');
  const { coords } = await new Promise<GeolocationPosition>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, { maximumAge: FRESH_MS });
  });
  return { latitude: coords.latitude, longitude: coords.longitude };
}

export const geolocation: Geolocation = { getCurrentPosition: () => inTime(find()) };
