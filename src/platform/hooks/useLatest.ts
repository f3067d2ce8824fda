import { type RefObject, useInsertionEffect, useRef } from 'react';

/**
 * Returns a ref to the value of the last committed render, for event handlers and effects. Not for use during render.
 * React's `useEffectEvent` is no replacement: inside `memo()` it keeps the first value.
 */
export function useLatest<T>(value: T): Readonly<RefObject<T>> {
  const latest = useRef(value);
  // Runs before the effects of children, which may already read it.
  useInsertionEffect(() => {
    latest.current = value;
  });
  return latest;
}
