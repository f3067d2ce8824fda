import { type ReactNode, useState } from 'react';

export interface InputFocus {
  focused: boolean;
  onFocus(): void;
  onBlur(): void;
}

export interface InputFocusControllerProps {
  onFocus?: () => void;
  onBlur?: () => void;
  children: (focus: InputFocus) => ReactNode;
}

/** Knows whether a field has the focus, and tells its owner too. */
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
