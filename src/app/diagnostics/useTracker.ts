import { useCallback, useSyncExternalStore } from 'react';

type Listen = (event: 'UPDATE', listener: () => void) => void;

interface Followed<State> {
  getState: () => State;
  emitter: { on: Listen; off: Listen };
}

/** Returns the tracker's state, and re-renders on every change. */
export function useTracker<State>({ getState, emitter }: Followed<State>): State {
  const subscribe = useCallback(
    (listener: () => void) => {
      emitter.on('UPDATE', listener);
      return () => emitter.off('UPDATE', listener);
    },
    [emitter],
  );
  return useSyncExternalStore(subscribe, getState, getState);
}
