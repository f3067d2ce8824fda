import { type ReactNode, type Ref, useRef } from 'react';
import { Pressable, type TextInput } from 'react-native';

/** Focuses the input inside it on a tap anywhere in its area. */
export function TapToFocusArea({ children }: { children(area: { setInputRef: Ref<TextInput> }): ReactNode }) {
  const input = useRef<TextInput>(null);
  return (
    <Pressable accessible={false} tabIndex={-1} onPress={() => input.current?.focus()}>
      {children({ setInputRef: input })}
    </Pressable>
  );
}
