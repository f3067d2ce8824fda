import { forbidden } from '../errors';
import type { AllowedHosts } from '../http/AllowedHosts';
import { readBody } from '../http/body';
import { HttpError } from '../http/HttpError';
import { originOf } from '../http/originOf';
import { json } from '../http/Reply';
import type { Call, Routes } from '../http/Router';
import type { Callers } from '../identity/Callers';
import { canEditSpace } from '../identity/rights';
import type { Store } from '../store/Store';
import { findSpace } from '../store/spaces';
import { collapseStaticUrls, expandStaticUrls } from './staticUrls';

const MAX_BLOB_BYTES = 64 * 1024 * 1024;
const SPACE_KEY = /^space_([0-9a-f-]{36})_/i;

type BlobKey = {
  layer: string;
  name: string;
  /** The signed-in user, for a key that names no space. Otherwise the space decides who may write. */
  ownerID: string | null;
};

/**
 * Blob storage for layers: a room's stored scene, and the hand-over copies for users who join. Anyone who can
 * open a space can join its room; only its editors can write the stored scene.
 */
export function blobRoutes(store: Store, callers: Callers, hosts: AllowedHosts): Routes {
  async function admit({ request, params }: Call): Promise<BlobKey> {
    const { layer = '', name = '' } = params;
    const viewer = await callers.identify(request);
    const spaceID = SPACE_KEY.exec(name)?.[1];
    const changes = request.method !== 'GET' && request.method !== 'HEAD';
    if (!spaceID) {
      if (changes && !viewer) throw forbidden('Sign in first.');
      return { layer, name, ownerID: viewer };
    }
    const space = findSpace(store, spaceID, viewer);
    if (!space || space.deletedAt) throw new HttpError(404, 'There is no such space.');
    if (changes && !name.includes('_transient_') && !canEditSpace(store, space, viewer)) {
      throw forbidden("Only its creator may save a space's scene.");
    }
    return { layer, name, ownerID: null };
  }

  /** A key that names no space belongs to the user who first wrote it. */
  function requireOwner(key: BlobKey): void {
    const sql = 'SELECT 1 FROM blobs WHERE layer = :layer AND name = :name AND ownerID != :ownerID';
    if (store.get(sql, key)) throw forbidden('This blob belongs to another user.');
  }

  const PATH = '/api/layers/:layer/blobs/:name';
  return {
    async [`GET ${PATH}`](call) {
      const found = store.get<{ value: Uint8Array }>(
        'SELECT value FROM blobs WHERE layer = :layer AND name = :name',
        await admit(call),
      );
      if (!found) throw new HttpError(404, 'There is no such blob.');
      const body = expandStaticUrls(found.value, originOf(call.request));
      return { headers: { 'Content-Type': 'application/json; charset=utf-8' }, body };
    },

    async [`PUT ${PATH}`](call) {
      const key = await admit(call);
      const body = await readBody(call.request, MAX_BLOB_BYTES);
      requireOwner(key);
      const value = collapseStaticUrls(body, originOf(call.request), hosts);
      store.run(
        'INSERT OR REPLACE INTO blobs (layer, name, ownerID, value) VALUES (:layer, :name, :ownerID, :value)',
        { ...key, value },
      );
      return json({});
    },

    async [`DELETE ${PATH}`](call) {
      const key = await admit(call);
      // A hand-over copy is deleted by its recipient.
      if (!key.name.includes('_transient_')) requireOwner(key);
      const gone = store.run('DELETE FROM blobs WHERE layer = :layer AND name = :name', key);
      if (!gone) throw new HttpError(404, 'There is no such blob.');
      return json({});
    },
  };
}
