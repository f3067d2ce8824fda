import { forbidden } from '../errors';
import type { AllowedHosts } from '../http/AllowedHosts';
import { readBody } from '../http/body';
import { HttpError } from '../http/HttpError';
import { originOf } from '../http/originOf';
import { json } from '../http/Reply';
import type { Call, Routes } from '../http/Router';
import { HAND_OVER_MARKER, type HandOverCopies } from '../relay/HandOverCopies';
import type { CheckRoomAccess } from '../relay/roomAccess';
import type { Store } from '../store/Store';
import { collapseStaticUrls, expandStaticUrls } from './staticUrls';

const MAX_BLOB_BYTES = 64 * 1024 * 1024;

type BlobKey = {
  layer: string;
  name: string;
  /** The signed-in user, for a key that names no space. Otherwise the space decides who may write. */
  ownerID: string | null;
};

/** One key as one caller may use it. Each operation throws if it is not allowed. */
interface BlobHandle {
  /** Its absence is no error, as for the scene of a space that was never edited. Browsers log every 404. */
  isOptional?: boolean;
  read(): Uint8Array | undefined;
  maxBytes(): number;
  write(value: Uint8Array): void;
  delete(): boolean;
}

/**
 * Blob storage for layers: a room's stored scene, and the hand-over copies for users who join. Anyone who can
 * open a space can join its room; only its editors can write the stored scene.
 */
export function blobRoutes(
  store: Store,
  checkAccess: CheckRoomAccess,
  copies: HandOverCopies,
  hosts: AllowedHosts,
): Routes {
  async function open({ request, params: { layer = '', name = '' } }: Call): Promise<BlobHandle> {
    const { userID, isEditor, isSpace } = await checkAccess(name, request.headers.authorization);
    if (name.includes(HAND_OVER_MARKER)) return handOverCopy(name, userID);
    if (request.method !== 'GET' && request.method !== 'HEAD' && !isEditor) {
      throw forbidden(isSpace ? "Only its creator may save a space's scene." : 'Sign in first.');
    }
    return { ...storedBlob({ layer, name, ownerID: isSpace ? null : userID }), isOptional: isSpace };
  }

  function handOverCopy(key: string, userID: string): BlobHandle {
    return {
      read() {
        copies.authorizeRead(key, userID);
        return copies.get(key);
      },
      maxBytes: () => copies.authorizeWrite(key, userID),
      write(value) {
        // The donor may have left during a slow upload, and its number may be someone else's by now.
        copies.authorizeWrite(key, userID);
        copies.set(key, value);
      },
      delete() {
        copies.authorizeRead(key, userID);
        return copies.delete(key);
      },
    };
  }

  function storedBlob(key: BlobKey): BlobHandle {
    const MATCH = 'FROM blobs WHERE layer = :layer AND name = :name';
    /** A key that names no space belongs to the user who first wrote it. */
    const requireOwner = () => {
      if (store.get(`SELECT 1 ${MATCH} AND ownerID != :ownerID`, key)) {
        throw forbidden('This blob belongs to another user.');
      }
    };
    return {
      read: () => store.get<{ value: Uint8Array }>(`SELECT value ${MATCH}`, key)?.value,
      maxBytes: () => MAX_BLOB_BYTES,
      write(value) {
        requireOwner();
        store.run(
          'INSERT OR REPLACE INTO blobs (layer, name, ownerID, value) VALUES (:layer, :name, :ownerID, :value)',
          { ...key, value },
        );
      },
      delete() {
        requireOwner();
        return Boolean(store.run(`DELETE ${MATCH}`, key));
      },
    };
  }

  const PATH = '/api/layers/:layer/blobs/:name';
  return {
    async [`GET ${PATH}`](call) {
      const blob = await open(call);
      const value = blob.read();
      if (!value && blob.isOptional) return { status: 204 };
      if (!value) throw new HttpError(404, 'There is no such blob.');
      const body = expandStaticUrls(value, originOf(call.request));
      return { headers: { 'Content-Type': 'application/json; charset=utf-8' }, body };
    },

    async [`PUT ${PATH}`](call) {
      const blob = await open(call);
      const body = await readBody(call.request, blob.maxBytes());
      blob.write(collapseStaticUrls(body, originOf(call.request), hosts));
      return json({});
    },

    async [`DELETE ${PATH}`](call) {
      if (!(await open(call)).delete()) throw new HttpError(404, 'There is no such blob.');
      return json({});
    },
  };
}
