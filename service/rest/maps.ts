import { readFile } from 'node:fs/promises';
import { HttpError } from '../http/HttpError';
import { json } from '../http/HttpResponse';
import { originOf } from '../http/originOf';
import type { RouteContext, Routes } from '../http/Router';
import { attachmentPaths, findMap, skyPath } from '../maps/maps';
import { plyToOff } from '../maps/plyToOff';
import { attachmentsOf, placesFolder } from '../places';
import type { PlaceInfo } from '../places/types';
import type { Store } from '../store/Store';

/** Map attachments and metadata. Knowing a map's ID is what grants access. */
export function mapRoutes(store: Store): Routes {
  const withPlace =
    (handle: (place: PlaceInfo, context: RouteContext) => unknown) => async (context: RouteContext) => {
      const place = findMap(context.params.mapID ?? null);
      if (!place) throw new HttpError(404, 'There is no such map.');
      return json(await handle(place, context));
    };
  const attachmentUrls = (place: PlaceInfo, { request }: RouteContext): Record<string, string> => {
    const origin = originOf(request);
    return Object.fromEntries(
      Object.entries(attachmentPaths(place)).map(([name, path]) => [name, origin + path]),
    );
  };
  const attachment = (place: PlaceInfo, context: RouteContext, name: string): string => {
    const all = attachmentUrls(place, context);
    if (!Object.hasOwn(all, name)) throw new HttpError(404, 'attachment not found');
    return all[name] ?? '';
  };

  return {
    'GET /api/maps/:mapID/attachments': withPlace(attachmentUrls),
    'GET /api/maps/:mapID/lifecycle': withPlace((place) => Object.keys(attachmentPaths(place))),
    'GET /api/maps/:mapID/skybox': withPlace((place, { request }) => originOf(request) + skyPath(place)),
    'GET /api/maps/:mapID/frames': withPlace((place) => place.frames),
    'GET /api/maps/:mapID/landmarks': withPlace((place, context) => attachment(place, context, 'sparse-ply')),
    'GET /api/maps/:mapID/points.off': withPlace(async (place) => {
      const cloud = attachmentsOf(place)['sparse-ply'];
      if (!cloud) throw new HttpError(404, 'This map has no points.');
      return plyToOff(await readFile(`${placesFolder}/${place.name}/${cloud}`));
    }),
    'GET /api/attachment/map/:mapID/:name': withPlace((place, context) =>
      attachment(place, context, context.params.name ?? ''),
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
