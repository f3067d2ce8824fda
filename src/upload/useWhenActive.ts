import { useEffect, useRef } from 'react';
import type { Navigator } from '#/core/types/Navigator';
import type { ScreenName } from '#/core/types/ScreenDescriptor';
import { TransitionStates } from '#/core/types/TransitionStates';
import { useStableCallback } from '#/ui/useStableCallback';
import { useIsActiveScreen } from './useIsActiveScreen';

/**
 * Returns a function that runs a navigation from this screen. The navigator rejects one while the screen slides in,
 * so the last one requested by then runs on arrival. It is dropped once the user has moved on.
 */
export function useWhenActive(navigator: Navigator, name: ScreenName): (navigate: () => void) => void {
  const isActive = useIsActiveScreen(navigator, name);
  const isArriving = navigator.transitionState === TransitionStates.TRANSITION_IN;
  const deferred = useRef<() => void>(undefined);
  useEffect(() => {
    if (isArriving) return;
    const navigate = deferred.current;
    deferred.current = undefined;
    if (isActive()) navigate?.();
  }, [isArriving, isActive]);
  return useStableCallback((navigate: () => void) => {
    if (isArriving) deferred.current = navigate;
    else if (isActive()) navigate();
  });
}
