import type { Blobs } from '../objects/Blobs';
import type { NoteMedia } from '../objects/NoteMedia';
import type { ObjectStore } from '../objects/ObjectStore';
import type { Captures } from '../processing/Captures';
import type { Store } from '../store/Store';

export type RemoveAccount = (id: string) => void;

/** Deletes an account and all its content. Videos that other users have remixed are kept. */
export function accountRemover(
  store: Store,
  objects: ObjectStore,
  captures: Captures,
  noteMedia: NoteMedia,
  blobs: Blobs,
  onRightsLost: () => void,
): RemoveAccount {
  return (id) => {
    const videos = store.all<{ sessionID: string }>(
      `SELECT DISTINCT sessionID FROM spaces WHERE creatorID = :id AND sessionID IS NOT NULL
       AND sessionID NOT IN (SELECT sessionID FROM spaces WHERE creatorID != :id AND sessionID IS NOT NULL)`,
      { id },
    );
    const media = store.all<{ id: string }>(
      `SELECT m.id FROM noteMedia m JOIN notes n ON n.id = m.noteID JOIN spaces s ON s.id = n.spaceID
       WHERE n.creatorID = :id OR s.creatorID = :id`,
      { id },
    );
    store.transaction(() => {
      // Stored scenes have keys like "space_<id>_composer".
      store.run(
        'DELETE FROM blobs WHERE substr(name, 7, 36) IN (SELECT id FROM spaces WHERE creatorID = :id)',
        {
          id,
        },
      );
      store.run('DELETE FROM users WHERE id = :id', { id });
      store.run('DELETE FROM accounts WHERE id = :id', { id });
    });

    onRightsLost();
    store.afterCommit(() => {
      for (const { sessionID } of videos) captures.remove(sessionID);
      for (const { id: mediaID } of media) noteMedia.remove(mediaID);
      blobs.removeUnusedFiles();
      objects.remove(`assets/${id}`);
    });
  };
}
