import type { IncomingMessage } from 'node:http';
import { Readable } from 'node:stream';
import { forbidden } from '../errors';
import type { AllowedHosts } from '../http/AllowedHosts';
import { type BodyFilter, declaredLength, readBody, readChunks } from '../http/body';
import { HttpError } from '../http/HttpError';
import { json } from '../http/HttpResponse';
import { originOf } from '../http/originOf';
import type { RouteContext, Routes } from '../http/Router';
import { streamOf } from '../http/streamOf';
import { type BlobKey, type Blobs, NO_VERSION } from '../objects/Blobs';
import type { RoomRights } from '../relay/roomAccess';
import { SNAPSHOT_MARKER, type Snapshots } from '../relay/Snapshots';
import { collapseStaticUrls, expandStaticUrls } from './staticUrls';

const MB = 1024 * 1024;
const MAX_BLOB_BYTES = 64 * MB;
/** Larger blobs are streamed to a file. */
const MAX_ROW_BYTES = MB;

/** A caller's access to one key. Each operation throws if it is not allowed. */
interface BlobHandle {
  /** A missing blob is not an error, e.g. the scene of a space that was never edited. Browsers log every 404. */
  isOptional?: boolean;
  /** Snapshots have no version. */
  read(): { value: Readable; version?: string } | undefined;
  /** Resolves to the new version. */
  write(request: IncomingMessage, filter: BodyFilter): Promise<string | undefined>;
  delete(): boolean;
}

/**
 * Blob storage for layers: a room's stored scene, and the snapshots for users who join. Anyone who can open a space
 * can join its room; only its editors can write the stored scene.
 */
export function blobRoutes(
  blobs: Blobs,
  rights: RoomRights,
  snapshots: Snapshots,
  hosts: AllowedHosts,
): Routes {
  async function open({ request, params: { layer = '', name = '' } }: RouteContext): Promise<BlobHandle> {
    const access = await rights.check(name, request.headers.authorization);
    const { userID, isEditor, isSpace } = access;
    if (name.includes(SNAPSHOT_MARKER)) return snapshotBlob(name, userID);
    if (request.method !== 'GET' && request.method !== 'HEAD' && !isEditor) {
      throw forbidden(isSpace ? "Only its creator may save a space's scene." : 'Sign in first.');
    }
    const confirm = () => {
      if (rights.haveShrunk(access, name)) throw forbidden('You may no longer change this blob.');
    };
    return { ...storedBlob({ layer, name, ownerID: isSpace ? null : userID }, confirm), isOptional: isSpace };
  }

  function snapshotBlob(key: string, userID: string): BlobHandle {
    return {
      read() {
        snapshots.authorizeRead(key, userID);
        const value = snapshots.get(key);
        return value && { value: streamOf(value) };
      },
      async write(request, filter) {
        const value = await readBody(request, snapshots.authorizeWrite(key, userID), filter);
        // The donor may have left during a slow upload, and its actor number may have been reassigned.
        snapshots.authorizeWrite(key, userID);
        snapshots.set(key, value);
        return undefined;
      },
      delete() {
        snapshots.authorizeRead(key, userID);
        return snapshots.delete(key);
      },
    };
  }

  /** `confirm` throws if the caller has lost access by the end of the body. */
  function storedBlob(key: BlobKey, confirm: () => void): BlobHandle {
    return {
      read: () => blobs.read(key),
      async write(request, filter) {
        const base = request.headers['if-match']?.replaceAll('"', '');
        if (declaredLength(request) > MAX_ROW_BYTES)
          return blobs.writeFile(key, filter(readChunks(request, MAX_BLOB_BYTES)), confirm, base);
        const value = await readBody(request, MAX_ROW_BYTES, filter);
        confirm();
        return blobs.write(key, value, base);
      },
      delete: () => blobs.delete(key),
    };
  }

  const PATH = '/api/layers/:layer/blobs/:name';
  return {
    async [`GET ${PATH}`](context) {
      const blob = await open(context);
      const stored = blob.read();
      if (!stored && blob.isOptional) return { status: 204, headers: etag(NO_VERSION) };
      if (!stored) throw new HttpError(404, 'There is no such blob.');
      const { value, version } = stored;
      if (version && context.request.headers['if-none-match'] === `"${version}"`) {
        value.destroy();
        return { status: 304, headers: etag(version) };
      }
      const body = Readable.from(expandStaticUrls(value, originOf(context.request)), { objectMode: false });
      // A HEAD request never starts reading.
      body.once('close', () => value.destroy());
      return { headers: { 'Content-Type': 'application/json; charset=utf-8', ...etag(version) }, body };
    },

    async [`PUT ${PATH}`](context) {
      const blob = await open(context);
      const version = await blob.write(context.request, collapseStaticUrls(originOf(context.request), hosts));
      const response = json({});
      return { ...response, headers: { ...response.headers, ...etag(version) } };
    },

    async [`DELETE ${PATH}`](context) {
      if (!(await open(context)).delete()) throw new HttpError(404, 'There is no such blob.');
      return json({});
    },
  };
}

const etag = (version: string | undefined): Record<string, string> =>
  version === undefined ? {} : { ETag: `"${version}"` };
