import { randomUUID } from 'node:crypto';
import type { SamplePlace } from '../SamplePlace';
import type { Store } from './Store';

export interface NewMap {
  mapID: string;
  anchorID: string;
  /** Asset id and playback id of the place's own trailer. */
  trailerID: string;
}

/** Makes a map with the files of a sample place. The files themselves are shared. */
export function addMap(store: Store, place: SamplePlace, sessionID: string | null = null): NewMap {
  const path = (file: string) => `/places/${place.name}/${file}`;
  const mapID = randomUUID();
  const anchors = place.anchorPreviews.map((preview) => ({ id: randomUUID(), preview }));
  const trailerID = `place-${place.name}`;
  store.transaction(() => {
    store.insert('maps', { id: mapID, sessionID, sky: path(place.sky), frames: place.frames });
    for (const [name, file] of Object.entries(place.attachments)) {
      store.insert('attachments', { mapID, name, path: path(file) });
    }
    for (const { id, preview } of anchors) {
      store.insert('anchorPreviews', { id, mapID, anchorID: id, preview: path(preview) });
    }
    store.run('INSERT OR REPLACE INTO videos VALUES (:id, :path, :thumbnail)', {
      id: trailerID,
      path: path(place.trailer),
      thumbnail: path(place.thumbnail),
    });
  });
  return { mapID, anchorID: anchors[0]?.id ?? randomUUID(), trailerID };
}
