import { HttpError } from '../http/HttpError';
import type { Authenticator } from '../identity/Authenticator';
import { canEditSpace } from '../identity/canEditSpace';
import type { Store } from '../store/Store';
import { findSpace } from '../store/spaces';

const SPACE_KEY = /^space_([0-9a-f-]{36})_/i;

export interface RoomAccess {
  /** Empty for an anonymous user. */
  userID: string;
  /** May write the room's checkpoint. */
  isEditor: boolean;
  /** False for a room or key whose name does not start with "space_<id>_". */
  isSpace: boolean;
}

/** Resolves to a token's rights in a room, whose name is also its checkpoint's key. Rejects if it may not be opened. */
export type CheckRoomAccess = (room: string, token: string | undefined) => Promise<RoomAccess>;

/** The access check shared by the relay and the blob store. */
export function roomAccessChecker(store: Store, authenticator: Authenticator): CheckRoomAccess {
  return async (room, token) => {
    const userID = await authenticator.authenticate({ headers: { authorization: token } });
    const spaceID = SPACE_KEY.exec(room)?.[1];
    if (!spaceID) return { userID, isEditor: userID !== '', isSpace: false };
    const space = findSpace(store, spaceID, userID);
    if (!space || space.deletedAt) throw new HttpError(404, 'There is no such space.');
    return { userID, isEditor: canEditSpace(store, space, userID), isSpace: true };
  };
}
