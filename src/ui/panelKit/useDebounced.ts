import { useEffect, useRef, useState } from 'react';

/** Trailing-edge debounce. Calls the latest function with the arguments of the last call. */
export function useDebounced<Arguments extends unknown[]>(
  call: ((...args: Arguments) => void) | null | undefined,
  wait_ms: number,
): (...args: Arguments) => void {
  const current = useRef(call);
  useEffect(() => {
    current.current = call;
  });
  const [debounced] = useState(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    return (...args: Arguments) => {
      clearTimeout(timer);
      timer = setTimeout(() => current.current?.(...args), wait_ms);
    };
  });
  return debounced;
}
