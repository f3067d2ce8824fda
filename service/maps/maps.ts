import { attachmentsOf, places } from '../places';
import type { PlaceInfo } from '../places/types';

/** The file names of a place as addresses. */
const pathIn = (place: PlaceInfo, file: string): string => `/places/${place.name}/${file}`;

export const findMap = (mapID: string | null): PlaceInfo | undefined =>
  places.find((place) => place.mapID === mapID);

/** Addresses of a map's files by the names under which the app asks for them. */
export function attachmentPaths(place: PlaceInfo): Record<string, string> {
  const paths: Record<string, string> = {};
  for (const [name, file] of Object.entries(attachmentsOf(place))) paths[name] = pathIn(place, file);
  for (const format of ['gltf', 'obj']) paths[`${format}-zip`] = `/downloads/${place.name}-${format}.zip`;
  return paths;
}

export const skyPath = (place: PlaceInfo): string => pathIn(place, 'sky.jpg');

/** Pictures of the spots from which the place can be recognised. */
export const anchorPreviews = (place: PlaceInfo) =>
  place.anchors.map(({ id, file }) => ({ id, anchorID: id, preview: pathIn(place, file) }));
