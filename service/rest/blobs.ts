import { forbidden } from '../errors';
import { readBody } from '../http/body';
import { HttpError } from '../http/HttpError';
import { json } from '../http/Reply';
import type { Call, Routes } from '../http/Router';
import type { Callers } from '../identity/Callers';
import type { Store } from '../store/Store';
import { findSpace } from '../store/spaces';

const MAX_BLOB_BYTES = 64 * 1024 * 1024;
const SPACE_KEY = /^space_([0-9a-f-]{36})_/i;

/**
 * Blob storage for layers: a room's stored scene, and the hand-over copies for users who join. Anyone who can
 * open a space can join its room; only its editors can write the stored scene.
 */
export function blobRoutes(store: Store, callers: Callers): Routes {
  async function admit({ request, params }: Call): Promise<{ layer: string; name: string }> {
    const { layer = '', name = '' } = params;
    const viewer = await callers.identify(request);
    const spaceID = SPACE_KEY.exec(name)?.[1];
    const changes = request.method !== 'GET' && request.method !== 'HEAD';
    if (!spaceID) {
      if (changes && !viewer) throw forbidden('Sign in first.');
      return { layer, name };
    }
    const space = findSpace(store, spaceID, viewer);
    if (!space) throw new HttpError(404, 'There is no such space.');
    if (
      changes &&
      !name.includes('_transient_') &&
      space.creatorID !== viewer &&
      !isEmployee(store, viewer)
    ) {
      throw forbidden("Only its creator may save a space's scene.");
    }
    return { layer, name };
  }

  const PATH = '/api/layers/:layer/blobs/:name';
  return {
    async [`GET ${PATH}`](call) {
      const found = store.get<{ value: Uint8Array }>(
        'SELECT value FROM blobs WHERE layer = :layer AND name = :name',
        await admit(call),
      );
      if (!found) throw new HttpError(404, 'There is no such blob.');
      return { headers: { 'Content-Type': 'application/json; charset=utf-8' }, body: found.value };
    },

    async [`PUT ${PATH}`](call) {
      const key = await admit(call);
      const value = await readBody(call.request, MAX_BLOB_BYTES);
      store.run('INSERT OR REPLACE INTO blobs VALUES (:layer, :name, :value)', { ...key, value });
      return json({});
    },

    async [`DELETE ${PATH}`](call) {
      const gone = store.run('DELETE FROM blobs WHERE layer = :layer AND name = :name', await admit(call));
      if (!gone) throw new HttpError(404, 'There is no such blob.');
      return json({});
    },
  };
}

const isEmployee = (store: Store, id: string): boolean =>
  store
    .get<{ groups: string }>('SELECT groups FROM accounts WHERE id = :id', { id })
    ?.groups.includes('"Employees"') ?? false;
