import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { file } from '../http/file';
import { HttpError } from '../http/HttpError';
import { pathWithin } from '../http/pathWithin';
import type { Routes } from '../http/Router';
import { findMap } from '../maps/maps';
import { zipMesh } from '../maps/zipMesh';
import type { ObjectStore } from '../objects/ObjectStore';
import { places, placesFolder } from '../places';
import type { Captures } from '../processing/Captures';
import type { Store } from '../store/Store';

const trailers = join(placesFolder, 'trailers');

/** Serves videos and thumbnails by playback ID, sample place files and static assets. */
export function mediaRoutes(
  store: Store,
  objects: ObjectStore,
  captures: Captures,
  staticFolder: string,
): Routes {
  const archives = new Map<string, Promise<Uint8Array>>();

  /** Remixes share their parent's video, which stays available until the last of them is deleted. */
  function requireInUse(playbackID: string): void {
    const isInUse = store.get(
      'SELECT 1 FROM spaces WHERE (trailerPlaybackID = :playbackID OR sessionID = :playbackID) AND deletedAt IS NULL',
      { playbackID },
    );
    if (!isInUse) throw new HttpError(404, 'There is no such video.');
  }

  function findSample(name: string): string | undefined {
    const path = join(trailers, name);
    return existsSync(path) ? path : undefined;
  }

  /** `key` is "<playback ID>.<extension>" or "<playback ID>/<file>". */
  function videoFile(key: string): string {
    const [playbackID = ''] = key.split(/[./]/);
    requireInUse(playbackID);
    // Also validates the key.
    const uploaded = objects.path(`streams/${key}`);
    return findSample(key === `${playbackID}/high.mp4` ? `${playbackID}.mp4` : key) ?? uploaded;
  }

  function thumbnailOf(id: string): string {
    requireInUse(id);
    const sample = findSample(`${id}.jpg`);
    if (sample) return sample;
    if (captures.has(id, 'thumbnail.jpg')) return captures.path(id, 'thumbnail.jpg');
    // Without a thumbnail, fall back to an image of the space's sample place.
    const space = store.get<{ mapID: string }>('SELECT mapID FROM spaces WHERE trailerPlaybackID = :id', {
      id,
    });
    const place = findMap(space?.mapID ?? null);
    if (!place?.anchors[0]) throw new HttpError(404, 'This video has no thumbnail.');
    return join(placesFolder, place.name, place.anchors[0].file);
  }

  return {
    'GET /stream/*key': ({ request, params: { key = '' } }) => file(request, videoFile(key)),

    'GET /image/:id/thumbnail.png': ({ request, params: { id = '' } }) => file(request, thumbnailOf(id)),

    async 'GET /downloads/:name'({ params: { name = '' } }) {
      const [, placeName, format] = /^([\w-]+)-(gltf|obj)\.zip$/.exec(name) ?? [];
      const place = places.find((candidate) => candidate.name === placeName);
      if (!place) throw new HttpError(404, 'There is no such file.');
      const archive = archives.get(name) ?? zipMesh(place, format as 'gltf' | 'obj');
      archives.set(name, archive);
      archive.catch(() => archives.delete(name));
      return {
        headers: {
          'Content-Type': 'application/zip',
          'Content-Disposition': `attachment; filename="${name}"`,
        },
        body: await archive,
      };
    },

    'GET /places/*name'({ request, params: { name = '' } }) {
      const path = pathWithin(placesFolder, name);
      // Trailers are served by playback ID only, so that deleting a sample space withdraws them too.
      if (path.toLowerCase().startsWith(trailers.toLowerCase()))
        throw new HttpError(404, 'There is no such file.');
      return file(request, path);
    },

    'GET /static/*name': ({ request, params: { name = '' } }) =>
      file(request, pathWithin(staticFolder, name)),
  };
}
