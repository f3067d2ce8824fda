import type { Locks } from './types';

/** The latest holder of each lock. */
const holders = new Map<string, Promise<void>>();

/** Locks within this process. */
export const localLocks: Locks = {
  async acquire(name) {
    const previous = holders.get(name);
    let end = () => {};
    const ended = new Promise<void>((resolve) => {
      end = resolve;
    });
    const holder = Promise.resolve(previous).then(() => ended);
    holders.set(name, holder);
    await previous;
    return () => {
      end();
      if (holders.get(name) === holder) holders.delete(name);
    };
  },
  isHeld: async (name) => holders.has(name),
};
