import type { Position } from '#/app/store/map';
import type { StoreState } from '#/app/store/store';

type State = Pick<StoreState, 'map'>;

/** @public */
export const selectUserLocation = ({ map }: State): Position['coords'] | null => map.position?.coords ?? null;

let last: { position: Position | null; coordinates: number[] } = { position: null, coordinates: [] };

/** Returns [longitude, latitude], or [] when either is missing or 0. The array changes only with the position. */
export function selectUserCoordinates({ map: { position } }: State): number[] {
  if (position !== last.position) {
    const { latitude, longitude } = position?.coords ?? {};
    last = { position, coordinates: latitude && longitude ? [longitude, latitude] : [] };
  }
  return last.coordinates;
}
