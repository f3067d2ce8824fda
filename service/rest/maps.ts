import { readFile } from 'node:fs/promises';
import { HttpError } from '../http/HttpError';
import { originOf } from '../http/originOf';
import { json } from '../http/Reply';
import type { Call, Routes } from '../http/Router';
import { attachmentPaths, findMap, skyPath } from '../maps/maps';
import { pointsOff } from '../maps/pointsOff';
import { attachmentsOf, placesFolder } from '../places';
import type { PlaceInfo } from '../places/types';
import type { Store } from '../store/Store';

/** Map attachments and metadata. Knowing a map's ID is what grants access. */
export function mapRoutes(store: Store): Routes {
  const withPlace = (handle: (place: PlaceInfo, call: Call) => unknown) => async (call: Call) => {
    const place = findMap(call.params.mapID ?? null);
    if (!place) throw new HttpError(404, 'There is no such map.');
    return json(await handle(place, call));
  };
  const attachmentUrls = (place: PlaceInfo, { request }: Call): Record<string, string> => {
    const origin = originOf(request);
    return Object.fromEntries(
      Object.entries(attachmentPaths(place)).map(([name, path]) => [name, origin + path]),
    );
  };
  const attachment = (place: PlaceInfo, call: Call, name: string): string => {
    const all = attachmentUrls(place, call);
    if (!Object.hasOwn(all, name)) throw new HttpError(404, 'attachment not found');
    return all[name] ?? '';
  };

  return {
    'GET /api/maps/:mapID/attachments': withPlace(attachmentUrls),
    'GET /api/maps/:mapID/lifecycle': withPlace((place) => Object.keys(attachmentPaths(place))),
    'GET /api/maps/:mapID/skybox': withPlace((place, { request }) => originOf(request) + skyPath(place)),
    'GET /api/maps/:mapID/frames': withPlace((place) => place.frames),
    'GET /api/maps/:mapID/landmarks': withPlace((place, call) => attachment(place, call, 'sparse-ply')),
    'GET /api/maps/:mapID/points.off': withPlace(async (place) => {
      const cloud = attachmentsOf(place)['sparse-ply'];
      if (!cloud) throw new HttpError(404, 'This map has no points.');
      return pointsOff(await readFile(`${placesFolder}/${place.name}/${cloud}`));
    }),
    'GET /api/attachment/map/:mapID/:name': withPlace((place, call) =>
      attachment(place, call, call.params.name ?? ''),
    ),
    'GET /api/session/:sessionID/maps': ({ params }) =>
      json(
        store.all(
          'SELECT DISTINCT mapID FROM spaces WHERE sessionID = :sessionID AND mapID IS NOT NULL AND deletedAt IS NULL',
          {
            sessionID: params.sessionID ?? '',
          },
        ),
      ),
  };
}
