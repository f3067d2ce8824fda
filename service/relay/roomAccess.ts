import { HttpError } from '../http/HttpError';
import type { Authenticator, SignedInUser } from '../identity/Authenticator';
import { canEditSpace } from '../identity/canEditSpace';
import type { Store } from '../store/Store';
import { findSpace } from '../store/spaces';

const SPACE_KEY = /^space_([0-9a-f-]{36})_/i;

export interface RoomAccess extends SignedInUser {
  /** May write the room's checkpoint. */
  isEditor: boolean;
  /** False for a room or key whose name does not start with "space_<id>_". */
  isSpace: boolean;
}

/** The access checks shared by the relay and the blob store. A room's name is also its checkpoint's key. */
export class RoomRights {
  constructor(
    private readonly store: Store,
    private readonly authenticator: Authenticator,
  ) {}

  /** Resolves to a token's rights in a room. Rejects if it may not be opened. */
  async check(room: string, token: string | undefined): Promise<RoomAccess> {
    const access = this.find(await this.authenticator.identify(token), room);
    if (!access) throw new HttpError(404, 'There is no such space.');
    return access;
  }

  /** Whether somebody who was let in has lost rights since. The token may have expired, which takes none away. */
  haveShrunk(before: RoomAccess, room: string): boolean {
    if (before.userID && !this.authenticator.isSignedIn(before)) return true;
    const now = this.find(before, room);
    return !now || (before.isEditor && !now.isEditor);
  }

  private find({ userID, sessionID }: SignedInUser, room: string): RoomAccess | undefined {
    const spaceID = SPACE_KEY.exec(room)?.[1];
    if (!spaceID) return { userID, sessionID, isEditor: userID !== '', isSpace: false };
    const space = findSpace(this.store, spaceID, userID);
    if (!space || space.deletedAt) return undefined;
    return { userID, sessionID, isEditor: canEditSpace(this.store, space, userID), isSpace: true };
  }
}
