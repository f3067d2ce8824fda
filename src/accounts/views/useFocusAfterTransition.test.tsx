import { render, screen } from '@testing-library/react';
import { useRef } from 'react';
import { TextInput } from 'react-native';
import { expect, test } from 'vitest';
import { type TransitionState, TransitionStates } from '#/core/types/TransitionStates';
import { useFocusAfterTransition } from './useFocusAfterTransition';

function Form({ transitionState }: { transitionState: TransitionState }) {
  const username = useRef<TextInput>(null);
  return (
    <>
      <TextInput testID="name" ref={useFocusAfterTransition({ transitionState }, username)} />
      <TextInput testID="username" ref={username} />
    </>
  );
}

test.each([
  ['the first input is focused after the transition', undefined, 'name'],
  ['an input that the user has chosen during the transition stays focused', 'username', 'username'],
])('%s', (_, chosen, focused) => {
  const view = render(<Form transitionState={TransitionStates.TRANSITION_IN} />);
  if (chosen) screen.getByTestId(chosen).focus();
  view.rerender(<Form transitionState={TransitionStates.AT_REST} />);
  expect(document.activeElement).toBe(screen.getByTestId(focused));
});
