import type { ArEmitter } from './types';

export function makeEmitter(): ArEmitter {
  const listeners = new Map<string, ReadonlyArray<(payload: never) => void>>();
  return {
    addListener(event, listener) {
      // Copy-on-write: a listener may unsubscribe itself or others while it runs.
      listeners.set(event, [...(listeners.get(event) ?? []), listener]);
      let isSubscribed = true;
      return {
        remove() {
          if (!isSubscribed) return;
          isSubscribed = false;
          const remaining = [...(listeners.get(event) ?? [])];
          remaining.splice(remaining.indexOf(listener), 1);
          listeners.set(event, remaining);
        },
      };
    },
    emit(event, payload) {
      for (const listener of listeners.get(event) ?? NONE) listener(payload as never);
    },
  };
}

const NONE: ReadonlyArray<(payload: never) => void> = [];
