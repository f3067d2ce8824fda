import { useInsertionEffect, useRef, useState } from 'react';

/** Returns a function with a fixed identity that calls the latest `callback`. Not for use during render. */
export function useStableCallback<Args extends unknown[], Result>(
  callback: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(callback);
  // Runs before the effects of children, which may already call it.
  useInsertionEffect(() => {
    latest.current = callback;
  });
  const [stable] = useState(
    () =>
      (...args: Args) =>
        latest.current(...args),
  );
  return stable;
}
