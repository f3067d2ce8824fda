import { useState } from 'react';
import { useLatest } from '#/platform/hooks/useLatest';

/** Trailing-edge debounce. Calls the latest function with the arguments of the last call. */
export function useDebounced<Arguments extends unknown[]>(
  call: ((...args: Arguments) => void) | null | undefined,
  wait_ms: number,
): (...args: Arguments) => void {
  const latest = useLatest(call);
  const [debounced] = useState(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    return (...args: Arguments) => {
      clearTimeout(timer);
      timer = setTimeout(() => latest.current?.(...args), wait_ms);
    };
  });
  return debounced;
}
