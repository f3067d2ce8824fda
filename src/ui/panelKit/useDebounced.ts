import { useEffect, useRef, useState } from 'react';

/** Calls the newest function once, after the last trigger of a burst, with the arguments of that trigger. */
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
