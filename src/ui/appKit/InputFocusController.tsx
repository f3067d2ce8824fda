import { type ReactNode, useState } from 'react';

interface InputFocus {
  focused: boolean;
  onFocus(): void;
  onBlur(): void;
}

export interface InputFocusControllerProps {
  onFocus?: () => void;
  onBlur?: () => void;
  children: (focus: InputFocus) => ReactNode;
}

/** Tracks the focus state of an input and forwards focus and blur events. */
export function InputFocusController({ onFocus, onBlur, children }: InputFocusControllerProps) {
  const [focused, setFocused] = useState(false);
  return children({
    focused,
    onFocus() {
      setFocused(true);
      onFocus?.();
    },
    onBlur() {
      setFocused(false);
      onBlur?.();
    },
  });
}
