import { type ReactNode, useContext, useEffect, useRef } from 'react';
import { useLatest } from '#/platform/hooks/useLatest';
import { AppStateContext } from './AppStateContext';

interface Callbacks {
  onBackground?: () => void;
  onUnbackground?: () => void;
}

/** Calls back when the app goes to the background, and when it returns. */
export function useAppStateTrigger({ onBackground, onUnbackground }: Callbacks): void {
  const { appState } = useContext(AppStateContext);
  const previous = useRef(appState);
  const latest = useLatest({ onBackground, onUnbackground });

  useEffect(() => {
    const previousState = previous.current;
    previous.current = appState;
    if (previousState === 'background' && appState === 'active') latest.current.onUnbackground?.();
    if (previousState !== 'background' && appState === 'background') latest.current.onBackground?.();
  }, [appState]);
}

export function AppStateTrigger({ children, ...callbacks }: Callbacks & { children?: ReactNode }) {
  useAppStateTrigger(callbacks);
  return children;
}
