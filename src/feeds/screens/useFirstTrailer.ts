import { startTransition, useCallback, useEffect, useState } from 'react';

/** Bounds the wait for a trailer that is slow, broken or missing. */
export const HEAD_START_MS = 1000;

export interface FirstTrailer {
  /** Whatever is off screen waits while this is true. */
  isStarting: boolean;
  endHeadStart(): void;
}

/** Gives the trailer on screen a head start over the other spaces and feeds. */
export function useFirstTrailer(): FirstTrailer {
  const [isStarting, setStarting] = useState(true);
  const endHeadStart = useCallback(() => startTransition(() => setStarting(false)), []);
  useEffect(() => {
    const timer = setTimeout(endHeadStart, HEAD_START_MS);
    return () => clearTimeout(timer);
  }, [endHeadStart]);
  return { isStarting, endHeadStart };
}
