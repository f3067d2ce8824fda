import { useCallback, useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import type { Navigator } from '#/core/types/Navigator';
import { TransitionStates } from '#/core/types/TransitionStates';

/**
 * Focuses a screen's input after its transition. Any earlier, a browser would scroll to the input and cut the
 * transition short.
 */
export function useFocusAfterTransition({ transitionState }: Navigator) {
  const isAtRest = transitionState === TransitionStates.AT_REST;
  const field = useRef<TextInput | null>(null);
  useEffect(() => {
    if (isAtRest) field.current?.focus();
  }, [isAtRest]);
  return useCallback(
    (input: TextInput | null) => {
      // The input may load lazily, or replace another.
      if (input && input !== field.current && isAtRest) input.focus();
      field.current = input;
    },
    [isAtRest],
  );
}
