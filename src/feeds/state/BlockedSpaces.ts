import { store } from '#/platform/store';

/** The spaces that the user has blocked on this device: one store entry per space, under its id. @public */
export class StoragePersistentBlockedSpaces {
  /** The last loaded list plus later blocks, so that a remounted feed is filtered from its first render. */
  lastKnown: readonly string[] = [];

  blockSpaceById(id: string): Promise<void> {
    this.lastKnown = [...this.lastKnown, id];
    return store.set(id, 'BLOCKED');
  }

  async isSpaceBlockedById(id: string): Promise<boolean> {
    return Boolean(await store.get(id));
  }

  /** Returns every key of the store. No space has the id of another key, so those hide nothing. */
  async getAllSpacesBlockedById(): Promise<readonly string[]> {
    this.lastKnown = await store.keys();
    return this.lastKnown;
  }

  clearValue(id: string): Promise<void> {
    this.lastKnown = this.lastKnown.filter((other) => other !== id);
    return store.remove(id);
  }
}

export const BlockedSpaces = new StoragePersistentBlockedSpaces();
