import { type ReactNode, useEffect, useState } from 'react';

const DELAY_MS = 500;

/** Renders its children after a delay, so short waits do not flash a loading state. */
export function Delayed({ children }: { children: ReactNode }) {
  const [hasElapsed, setElapsed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setElapsed(true), DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  return hasElapsed && children;
}
