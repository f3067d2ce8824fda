import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import { forbidden } from '../errors';
import { readChunks, readJson, stringOf } from '../http/body';
import { file } from '../http/file';
import { HttpError } from '../http/HttpError';
import { json, text } from '../http/HttpResponse';
import { originOf } from '../http/originOf';
import type { Routes } from '../http/Router';
import type { Authenticator } from '../identity/Authenticator';
import { canEditSpace } from '../identity/canEditSpace';
import type { NoteMedia } from '../objects/NoteMedia';
import type { ObjectStore } from '../objects/ObjectStore';
import type { UrlSigner } from '../objects/UrlSigner';
import { Captures } from '../processing/Captures';
import type { Processing, Switches } from '../processing/Processing';
import type { SpaceRow } from '../store/rows';
import type { Store } from '../store/Store';
import { findSpace } from '../store/spaces';

const MB = 1024 * 1024;
/** Assets are decoded in memory. The app sends profile photos of 300 × 300 pixels. */
const MAX_ASSET_BYTES = 2 * MB;
const MAX_NOTE_MEDIA_BYTES = 50 * MB;
const MAX_CAPTURE_FILE_BYTES = 4096 * MB;
const UPLOAD_URL_TTL_MS = 24 * 60 * 60_000;

const IMAGE_SIGNATURES: Array<[extension: string, start: string]> = [
  ['jpg', 'ffd8ff'],
  ['png', '89504e47'],
  ['gif', '47494638'],
  ['webp', '52494646'],
];

export interface UploadDependencies {
  store: Store;
  authenticator: Authenticator;
  objects: ObjectStore;
  signer: UrlSigner;
  noteMedia: NoteMedia;
  processing: Processing;
  switches: Switches;
}

const SLOW_UPLOAD_MS = 6000;

/** Spreads a body of `size` bytes over `SLOW_UPLOAD_MS`. */
async function* throttle(chunks: AsyncIterable<Buffer>, size: number): AsyncGenerator<Buffer> {
  for await (const chunk of chunks) {
    if (size) await sleep((chunk.length / size) * SLOW_UPLOAD_MS);
    yield chunk;
  }
}

/** VP8 and HEVC in a WebM or Matroska file, which names its codecs near the start. */
const REFUSED_IN_HEAD = /V_VP8|V_MPEGH/;
const HEAD_LENGTH = 64 * 1024;
/** The same in an MP4 or QuickTime file, which often names them at the end. */
const REFUSED_ANYWHERE = /stsd.{12}(vp08|hvc1|hev1)/s;
/** More than the length of each match, which can span two chunks. */
const OVERLAP = 32;

/**
 * Refuses a video that most phones (VP8) or browsers (HEVC) cannot play, while the sender still has it and can convert
 * it.
 */
async function* requirePlayable(chunks: AsyncIterable<Buffer>): AsyncGenerator<Buffer> {
  let position = 0;
  let end = '';
  for await (const chunk of chunks) {
    const text = end + chunk.toString('latin1');
    if ((position < HEAD_LENGTH && REFUSED_IN_HEAD.test(text)) || REFUSED_ANYWHERE.test(text))
      throw new HttpError(415, 'VP8 and HEVC do not play on every device. Use H.264, VP9 or AV1.');
    position += chunk.length;
    end = text.slice(-OVERLAP);
    yield chunk;
  }
}

/** Uploads of capture files, profile photos and note images. */
export function uploadRoutes(dependencies: UploadDependencies): Routes {
  const { store, authenticator, objects, signer, noteMedia, processing, switches } = dependencies;

  /** Only a space's creator can upload its capture files, and only while the upload is pending. */
  function requireExpected(key: string, viewer: string): { sessionID: string; isUploaded: boolean } {
    const sessionID = Captures.sessionOf(key);
    const space =
      sessionID &&
      store.get<SpaceRow>(
        `SELECT state FROM spaces WHERE sessionID = :sessionID AND creatorID = :viewer
         AND remixParentID IS NULL AND deletedAt IS NULL`,
        { sessionID, viewer },
      );
    const isUploaded = space ? space.state !== 'PENDING_UPLOAD' : false;
    if (!space || (isUploaded && !objects.has(key))) {
      throw forbidden('None of your spaces expects this file.');
    }
    return { sessionID, isUploaded };
  }

  /** Returns the ID of the image's space. */
  function requireNoteMedia(id: string): string {
    const space = store.get<{ id: string }>(
      `SELECT s.id FROM noteMedia m JOIN notes n ON n.id = m.noteID JOIN spaces s ON s.id = n.spaceID
       WHERE m.id = :id AND s.deletedAt IS NULL`,
      { id },
    );
    if (!space) throw new HttpError(404, 'There is no such image.');
    return space.id;
  }

  return {
    async 'POST /api/uploads'({ request }) {
      const viewer = await authenticator.requireSignedIn(request);
      const key = stringOf((await readJson(request)).key);
      objects.path(key);
      requireExpected(key, viewer);
      const until = store.now() + UPLOAD_URL_TTL_MS;
      const query = new URLSearchParams({
        until: String(until),
        permission: signer.sign('upload', key, viewer, until),
      });
      return json({ url: `${originOf(request)}/uploads/${key}?${query}` });
    },

    async 'PUT /uploads/*key'({ request, url, params: { key = '' } }) {
      const viewer = await authenticator.requireSignedIn(request);
      const until = Number(url.searchParams.get('until'));
      const isSigned = signer.verify(url.searchParams.get('permission'), 'upload', key, viewer, until);
      if (!isSigned || signer.isExpired(until)) throw forbidden('You have no permission for this upload.');
      const { sessionID, isUploaded } = requireExpected(key, viewer);
      if (isUploaded) {
        // A retry after a lost response succeeds. A different file is rejected.
        const isSame = Number(request.headers['content-length']) === objects.sizeOf(key);
        if (!isSame) throw forbidden('This capture is complete.');
        return json({});
      }
      if (switches.failUploads) throw new HttpError(503, 'The inbox is set to fail uploads.');
      const content = readChunks(request, MAX_CAPTURE_FILE_BYTES);
      const chunks = key.endsWith('/video.mp4') ? requirePlayable(content) : content;
      const size = Number(request.headers['content-length']);
      const body = switches.slowUploads ? throttle(chunks, size) : chunks;
      await objects.write(key, body, () => {
        if (!store.get('SELECT 1 FROM spaces WHERE sessionID = :sessionID', { sessionID }))
          throw forbidden('This space has been deleted.');
      });
      const targetAnchor = request.headers['x-amz-meta-targetanchor'];
      if (targetAnchor) {
        store.run('INSERT OR REPLACE INTO extensions VALUES (:sessionID, :targetAnchor)', {
          sessionID,
          targetAnchor: String(targetAnchor),
        });
      }
      processing.scheduleWork(sessionID);
      return json({});
    },

    async 'POST /api/assets'({ request }) {
      const viewer = await authenticator.requireSignedIn(request);
      const { type, asset } = await readJson(request, MAX_ASSET_BYTES * 1.4);
      if (type !== 'base64') throw new HttpError(400, 'An asset is sent as "base64".');
      const content = Buffer.from(stringOf(asset).replace(/^data:[^,]*,/, ''), 'base64');
      const start = content.subarray(0, 4).toString('hex');
      const extension = IMAGE_SIGNATURES.find(([, magic]) => start.startsWith(magic))?.[0];
      if (!extension) throw new HttpError(400, 'This is not an image.');
      const name = `${viewer}/${randomUUID()}.${extension}`;
      await objects.write(`assets/${name}`, [content], () => {
        if (!store.get('SELECT 1 FROM users WHERE id = :viewer', { viewer }))
          throw forbidden('This account has been deleted.');
      });
      return json({ s3_key: `${originOf(request)}/user-assets/${name}` });
    },

    'GET /user-assets/*name': ({ request, params }) => file(request, objects.path(`assets/${params.name}`)),

    async 'PUT /note-media/:id'({ request, url, params: { id = '' } }) {
      const uploader = noteMedia.uploaderOf(id, url.searchParams);
      const space = uploader && findSpace(store, requireNoteMedia(id), uploader);
      if (!space || !canEditSpace(store, space, uploader)) {
        throw forbidden('You have no permission for this upload.');
      }
      await objects.write(noteMedia.key(id), readChunks(request, MAX_NOTE_MEDIA_BYTES), () =>
        requireNoteMedia(id),
      );
      return text('');
    },

    'GET /note-media/:id'({ request, params: { id = '' } }) {
      requireNoteMedia(id);
      return file(request, objects.path(noteMedia.key(id)), 'text/plain; charset=utf-8');
    },
  };
}
