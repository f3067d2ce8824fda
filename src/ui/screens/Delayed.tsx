import { type ReactNode, useEffect, useState } from 'react';

const WHILE_MS = 500;

/** Most waits are over sooner, and then nobody should see that there was one. */
export function Delayed({ children }: { children: ReactNode }) {
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), WHILE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isOver && children;
}
