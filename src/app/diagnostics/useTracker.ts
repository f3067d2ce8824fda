/*
 * Connects an emitter-based store to React: the hook reads through `getState`, and each 'UPDATE'
 * event makes React read again.
 */
import { useCallback, useSyncExternalStore } from 'react';

type Listen = (event: 'UPDATE', listener: () => void) => void;

interface Observable<State> {
  getState: () => State;
  emitter: { on: Listen; off: Listen };
}

/** Returns the tracker's state, and re-renders on every change. */
export function useTracker<State>({ getState, emitter }: Observable<State>): State {
  // Keeps its identity while the emitter stays the same, since React subscribes anew whenever this
  // function changes.
  const subscribe = useCallback(
    (listener: () => void) => {
      emitter.on('UPDATE', listener);
      return () => emitter.off('UPDATE', listener);
    },
    [emitter],
  );
  return useSyncExternalStore(subscribe, getState, getState);
}
