import { randomUUID } from 'node:crypto';
import { forbidden } from '../errors';
import { readChunks, readJson, textOf } from '../http/body';
import { file } from '../http/file';
import { HttpFailure } from '../http/HttpFailure';
import { originOf } from '../http/originOf';
import { json, text } from '../http/Reply';
import type { Routes } from '../http/Router';
import type { Callers } from '../identity/Callers';
import type { NoteMedia } from '../objects/NoteMedia';
import type { ObjectStore } from '../objects/ObjectStore';
import type { Permissions } from '../objects/Permissions';
import { Captures } from '../processing/Captures';
import type { Processing } from '../processing/Processing';
import type { SpaceRow } from '../store/rows';
import type { Store } from '../store/Store';

const MB = 1024 * 1024;
const LARGEST_ASSET = 20 * MB;
const LARGEST_NOTE_MEDIA = 50 * MB;
const LARGEST_CAPTURE_FILE = 4096 * MB;
const PERMISSION_LIFE_MS = 24 * 60 * 60_000;

const PICTURES: Array<[ending: string, start: string]> = [
  ['jpg', 'ffd8ff'],
  ['png', '89504e47'],
  ['gif', '47494638'],
  ['webp', '52494646'],
];

export interface UploadParts {
  store: Store;
  callers: Callers;
  objects: ObjectStore;
  permissions: Permissions;
  noteMedia: NoteMedia;
  processing: Processing;
}

/** Files that people send: the two of a capture, pictures of themselves, pictures in notes. */
export function uploadRoutes(parts: UploadParts): Routes {
  const { store, callers, objects, permissions, noteMedia, processing } = parts;

  /** A capture's files are sent by the creator of its space, while that waits for them. */
  function requireExpected(key: string, viewer: string): { sessionID: string; isHere: boolean } {
    const sessionID = Captures.sessionOf(key);
    const space =
      sessionID &&
      store.get<SpaceRow>(
        `SELECT state FROM spaces WHERE sessionID = :sessionID AND creatorID = :viewer
         AND remixParentID IS NULL AND deletedAt IS NULL`,
        { sessionID, viewer },
      );
    const isHere = space ? space.state !== 'PENDING_UPLOAD' : false;
    if (!space || (isHere && !objects.has(key))) {
      throw forbidden('You have no space that waits for this file.');
    }
    return { sessionID, isHere };
  }

  return {
    async 'POST /api/uploads'({ request }) {
      const viewer = await callers.identifySignedIn(request);
      const key = textOf((await readJson(request)).key);
      objects.path(key);
      requireExpected(key, viewer);
      const until = store.now() + PERMISSION_LIFE_MS;
      const query = new URLSearchParams({
        until: String(until),
        permission: permissions.sign('upload', key, viewer, until),
      });
      return json({ url: `${originOf(request)}/uploads/${key}?${query}` });
    },

    async 'PUT /uploads/*key'({ request, url, params: { key = '' } }) {
      const viewer = await callers.identifySignedIn(request);
      const until = Number(url.searchParams.get('until'));
      const isGiven = permissions.allows(url.searchParams.get('permission'), 'upload', key, viewer, until);
      if (!isGiven || permissions.isOver(until)) throw forbidden('You have no permission for this upload.');
      const { sessionID, isHere } = requireExpected(key, viewer);
      if (isHere) {
        // A phone that missed the answer sends its video again. Another video would come too late.
        const isSame = Number(request.headers['content-length']) === objects.sizeOf(key);
        if (!isSame) throw forbidden('This capture is complete.');
        return json({});
      }
      await objects.write(key, readChunks(request, LARGEST_CAPTURE_FILE));
      const targetAnchor = request.headers['x-amz-meta-targetanchor'];
      if (targetAnchor) {
        store.run('INSERT OR REPLACE INTO extensions VALUES (:sessionID, :targetAnchor)', {
          sessionID,
          targetAnchor: String(targetAnchor),
        });
      }
      processing.scheduleWork();
      return json({});
    },

    async 'POST /api/assets'({ request }) {
      const viewer = await callers.identifySignedIn(request);
      const { type, asset } = await readJson(request, LARGEST_ASSET * 1.4);
      if (type !== 'base64') throw new HttpFailure(400, 'An asset is sent as "base64".');
      const content = Buffer.from(textOf(asset).replace(/^data:[^,]*,/, ''), 'base64');
      const start = content.subarray(0, 4).toString('hex');
      const ending = PICTURES.find(([, magic]) => start.startsWith(magic))?.[0];
      if (!ending) throw new HttpFailure(400, 'This is not a picture.');
      const name = `${viewer}/${randomUUID()}.${ending}`;
      await objects.write(`assets/${name}`, [content]);
      return json({ s3_key: `${originOf(request)}/user-assets/${name}` });
    },

    'GET /user-assets/*name': ({ request, params }) => file(request, objects.path(`assets/${params.name}`)),

    async 'PUT /note-media/:id'({ request, url, params: { id = '' } }) {
      if (!noteMedia.mayUpload(id, url.searchParams.get('permission'))) {
        throw forbidden('You have no permission for this upload.');
      }
      if (!store.get('SELECT 1 FROM noteMedia WHERE id = :id', { id })) {
        throw new HttpFailure(404, 'The note no longer has this picture.');
      }
      await objects.write(noteMedia.key(id), readChunks(request, LARGEST_NOTE_MEDIA));
      return text('');
    },

    'GET /note-media/:id': ({ request, params: { id = '' } }) =>
      file(request, objects.path(noteMedia.key(id)), 'text/plain; charset=utf-8'),
  };
}
