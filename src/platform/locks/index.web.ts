import { localLocks } from './localLocks';
import type { Locks } from './types';

const PREFIX = 'plenoro/';

/** Locks that all tabs share. A closed tab releases its own. */
const sharedLocks: Locks = {
  acquire: (name) =>
    new Promise((resolve, reject) => {
      const hold = () => new Promise<void>((release) => resolve(release));
      navigator.locks.request(PREFIX + name, hold).catch(reject);
    }),
  async isHeld(name) {
    const { held = [] } = await navigator.locks.query();
    return held.some((lock) => lock.name === PREFIX + name);
  },
};

// Browsers offer shared locks only over HTTPS and on localhost.
export const locks: Locks = globalThis.navigator?.locks ? sharedLocks : localLocks;
