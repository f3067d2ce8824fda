import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { file } from '../http/file';
import { HttpError } from '../http/HttpError';
import { pathWithin } from '../http/pathWithin';
import type { Call, Routes } from '../http/Router';
import { download } from '../maps/downloads';
import { findMap } from '../maps/maps';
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

  /** Returns a sample trailer's file if there is one. Throws if no space uses the video any more. */
  function findSample(playbackID: string, name: string): string | undefined {
    const path = pathWithin(trailers, name);
    const isSample = existsSync(path);
    // Remixes share their parent's video, which stays available until the last of them is deleted.
    const isLive = store.get<{ isLive: number | null }>(
      'SELECT max(deletedAt IS NULL) AS isLive FROM spaces WHERE trailerPlaybackID = :id OR sessionID = :id',
      { id: playbackID },
    )?.isLive;
    if (!(isLive ?? isSample)) throw new HttpError(404, 'There is no such video.');
    return isSample ? path : undefined;
  }

  /** `key` starts with the playback ID. */
  const videoFile = (sample: string, key: string): string =>
    findSample(key.split(/[./]/)[0] ?? '', sample) ?? objects.path(`streams/${key}`);

  function thumbnailOf(id: string): string {
    const sample = findSample(id, `${id}.jpg`);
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

  const filesOf =
    (folder: string) =>
    ({ request, params }: Call) =>
      file(request, pathWithin(folder, params.file ?? ''));

  return {
    'GET /stream/:name': ({ request, params: { name = '' } }) => file(request, videoFile(name, name)),
    'GET /stream/:id/:name': ({ request, params: { id = '', name = '' } }) =>
      file(request, videoFile(name === 'high.mp4' ? `${id}.mp4` : name, `${id}/${name}`)),

    'GET /image/:id/thumbnail.png': ({ request, params: { id = '' } }) => file(request, thumbnailOf(id)),

    async 'GET /downloads/:name'({ params: { name = '' } }) {
      const [, placeName, format] = /^([\w-]+)-(gltf|obj)\.zip$/.exec(name) ?? [];
      const place = places.find((one) => one.name === placeName);
      if (!place) throw new HttpError(404, 'There is no such file.');
      const archive = archives.get(name) ?? download(place, format as 'gltf' | 'obj');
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

    'GET /places/*file': filesOf(placesFolder),
    'GET /static/*file': filesOf(staticFolder),
  };
}
