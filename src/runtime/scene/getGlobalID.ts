import type { ActorNumber, EntityID } from './types';

export const PINNED_BIT = 0x80000000;
/** @public */
export const ACTOR_BITMASK = 0x7fff0000;
export const LOCAL_BITMASK = 0xffff;

/** Ids contain the actor number of the allocating device, or the random range of an editor in a live room. */
export function getGlobalID(local: number, actor: ActorNumber, pinned: boolean): EntityID {
  return ((pinned ? PINNED_BIT : 0) | ((actor << 16) & ACTOR_BITMASK) | (local & LOCAL_BITMASK)) >>> 0;
}

/** The visitor that allocated an id. An editor's ids contain no actor number. */
export function actorOfID(id: EntityID): ActorNumber {
  return (id & ACTOR_BITMASK) >>> 16;
}
