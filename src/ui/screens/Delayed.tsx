import { type ReactNode, useEffect, useState } from 'react';

const WHILE_MS = 500;

/** Renders its children after a delay, so short waits do not flash a loading state. */
export function Delayed({ children }: { children: ReactNode }) {
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), WHILE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isOver && children;
}
