import { attachmentsOf, places } from '../places';
import type { PlaceInfo } from '../places/types';

/** The URL path of one of a place's files. */
const pathIn = (place: PlaceInfo, file: string): string => `/places/${place.name}/${file}`;

export const findMap = (mapID: string | null): PlaceInfo | undefined =>
  places.find((place) => place.mapID === mapID);

/** URL paths of a map's files, by attachment name. */
export function attachmentPaths(place: PlaceInfo): Record<string, string> {
  const paths: Record<string, string> = {};
  for (const [name, file] of Object.entries(attachmentsOf(place))) paths[name] = pathIn(place, file);
  for (const format of ['gltf', 'obj']) paths[`${format}-zip`] = `/downloads/${place.name}-${format}.zip`;
  return paths;
}

export const skyPath = (place: PlaceInfo): string => pathIn(place, 'sky.jpg');

/** Preview images of the anchors at which a device can relocalize. */
export const anchorPreviews = (place: PlaceInfo) =>
  place.anchors.map(({ id, file }) => ({ id, anchorID: id, preview: pathIn(place, file) }));
