import { useState } from 'react';
import { useLatest } from '#/platform/hooks/useLatest';

/** Returns a function with a fixed identity that calls the latest `callback`. Not for use during render. */
export function useStableCallback<Args extends unknown[], Result>(
  callback: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useLatest(callback);
  const [stable] = useState(
    () =>
      (...args: Args) =>
        latest.current(...args),
  );
  return stable;
}
