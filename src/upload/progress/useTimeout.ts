import { useEffect, useState } from 'react';
import { useStableCallback } from '#/ui/useStableCallback';

/** Returns a function that calls the latest `callback` after a delay, unless the component has unmounted. */
export function useTimeout(callback: () => void): (delayMs: number) => void {
  const call = useStableCallback(callback);
  const [timers] = useState(() => new Set<ReturnType<typeof setTimeout>>());
  useEffect(() => () => timers.forEach(clearTimeout), [timers]);
  return (delayMs) => void timers.add(setTimeout(call, delayMs));
}
