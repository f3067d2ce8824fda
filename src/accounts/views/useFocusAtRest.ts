import { useCallback, useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import type { Navigator } from '#/core/types/Navigator';
import { TransitionStates } from '#/core/types/TransitionStates';

/**
 * For the field of a screen: the keyboard comes up once the screen has come to rest. Any earlier, a browser would
 * scroll to the field and cut the movement short.
 */
export function useFocusAtRest({ transitionState }: Navigator) {
  const isAtRest = transitionState === TransitionStates.AT_REST;
  const field = useRef<TextInput | null>(null);
  useEffect(() => {
    if (isAtRest) field.current?.focus();
  }, [isAtRest]);
  return useCallback(
    (input: TextInput | null) => {
      // A field that loads late, or takes the place of another.
      if (input && input !== field.current && isAtRest) input.focus();
      field.current = input;
    },
    [isAtRest],
  );
}
