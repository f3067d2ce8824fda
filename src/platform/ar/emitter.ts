import type { ArEmitter } from './types';

export function makeEmitter(): ArEmitter {
  const listeners = new Map<string, ReadonlyArray<(payload: never) => void>>();
  return {
    addListener(event, listener) {
      // Copy-on-write: a listener may unsubscribe itself or others while it runs.
      listeners.set(event, [...(listeners.get(event) ?? []), listener]);
      let isOn = true;
      return {
        remove() {
          if (!isOn) return;
          isOn = false;
          const left = [...(listeners.get(event) ?? [])];
          left.splice(left.indexOf(listener), 1);
          listeners.set(event, left);
        },
      };
    },
    emit(event, payload) {
      for (const listener of listeners.get(event) ?? NONE) listener(payload as never);
    },
  };
}

const NONE: ReadonlyArray<(payload: never) => void> = [];
