import { type RefObject, useCallback, useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import type { Navigator } from '#/core/types/Navigator';
import { TransitionStates } from '#/core/types/TransitionStates';

/**
 * Focuses a screen's input after its transition. Any earlier, a browser would scroll to the input and cut the
 * transition short. The user may already be typing into the screen's other input by then.
 */
export function useFocusAfterTransition(
  { transitionState }: Pick<Navigator, 'transitionState'>,
  other?: RefObject<TextInput | null>,
) {
  const isAtRest = transitionState === TransitionStates.AT_REST;
  const field = useRef<TextInput | null>(null);
  const isReady = useRef(false);
  useEffect(() => {
    isReady.current = isAtRest;
    if (isAtRest && !other?.current?.isFocused()) field.current?.focus();
  }, [isAtRest, other]);
  return useCallback((input: TextInput | null) => {
    // The input may load lazily, or replace another.
    if (isReady.current) input?.focus();
    field.current = input;
  }, []);
}
