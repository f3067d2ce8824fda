import { useInsertionEffect, useRef } from 'react';

/** Returns `value`, and while `isHeld` the last one before that: for content that slides out after it has ended. */
export function useHeldValue<T>(value: T, isHeld: boolean): T {
  // Not a state, since an element is a new value in every render.
  const last = useRef(value);
  const shown = isHeld ? last.current : value;
  useInsertionEffect(() => {
    last.current = shown;
  });
  return shown;
}
