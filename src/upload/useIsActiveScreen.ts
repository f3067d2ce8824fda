import type { Navigator } from '#/core/types/Navigator';
import type { ScreenName } from '#/core/types/ScreenDescriptor';
import { TransitionStates } from '#/core/types/TransitionStates';
import { useIsMounted } from '#/ui/useIsMounted';
import { useStableCallback } from '#/ui/useStableCallback';

/**
 * Returns a check for whether the screen is on top and at rest. The navigator always acts on the top screen, so a
 * timer or a response must not navigate once the user has moved on.
 */
export function useIsActiveScreen(navigator: Navigator, ...names: ScreenName[]): () => boolean {
  const isMounted = useIsMounted();
  return useStableCallback(
    () =>
      isMounted.current &&
      navigator.transitionState === TransitionStates.AT_REST &&
      names.includes(navigator.getCurrentScreenProps().name),
  );
}
