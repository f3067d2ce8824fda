import { readFile } from 'node:fs/promises';
import { HttpFailure } from '../http/HttpFailure';
import { originOf } from '../http/originOf';
import { json } from '../http/Reply';
import type { Call, Routes } from '../http/Router';
import { attachmentPaths, findMap, skyPath } from '../maps/maps';
import { pointsOff } from '../maps/pointsOff';
import { attachmentsOf, placesFolder } from '../places';
import type { PlaceInfo } from '../places/types';
import type { Store } from '../store/Store';

/** The files of maps by their addresses. A map's id is known only to those who may see its space. */
export function mapRoutes(store: Store): Routes {
  const about = (answer: (place: PlaceInfo, call: Call) => unknown) => async (call: Call) => {
    const place = findMap(call.params.mapID ?? null);
    if (!place) throw new HttpFailure(404, 'There is no such map.');
    return json(await answer(place, call));
  };
  const addresses = (place: PlaceInfo, { request }: Call): Record<string, string> => {
    const origin = originOf(request);
    return Object.fromEntries(
      Object.entries(attachmentPaths(place)).map(([name, path]) => [name, origin + path]),
    );
  };
  const attachment = (place: PlaceInfo, call: Call, name: string): string => {
    const all = addresses(place, call);
    if (!Object.hasOwn(all, name)) throw new HttpFailure(404, 'attachment not found');
    return all[name] ?? '';
  };

  return {
    'GET /api/maps/:mapID/attachments': about(addresses),
    'GET /api/maps/:mapID/lifecycle': about((place) => Object.keys(attachmentPaths(place))),
    'GET /api/maps/:mapID/skybox': about((place, { request }) => originOf(request) + skyPath(place)),
    'GET /api/maps/:mapID/frames': about((place) => place.frames),
    'GET /api/maps/:mapID/landmarks': about((place, call) => attachment(place, call, 'sparse-ply')),
    'GET /api/maps/:mapID/points.off': about(async (place) => {
      const cloud = attachmentsOf(place)['sparse-ply'];
      if (!cloud) throw new HttpFailure(404, 'This map has no points.');
      return pointsOff(await readFile(`${placesFolder}/${place.name}/${cloud}`));
    }),
    'GET /api/attachment/map/:mapID/:name': about((place, call) =>
      attachment(place, call, call.params.name ?? ''),
    ),
    'GET /api/session/:sessionID/maps': ({ params }) =>
      json(
        store.all('SELECT DISTINCT mapID FROM spaces WHERE sessionID = :sessionID AND mapID IS NOT NULL', {
          sessionID: params.sessionID ?? '',
        }),
      ),
  };
}
