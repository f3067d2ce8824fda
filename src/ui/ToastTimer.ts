import { type ReactNode, useEffect, useState } from 'react';

interface Props {
  /** Length of the window in milliseconds. */
  timeout: number;
  /** Milliseconds from mount to the start of the window. */
  delay?: number;
  children: (timer: { isInTimeout: boolean }) => ReactNode;
}

/** Times a short notice. The window counts from mount, so give it a new `key` for each message. */
export function ToastTimer({ timeout, delay = 0, children }: Props): ReactNode {
  const [timing] = useState({ timeout, delay });
  const [isInTimeout, setInTimeout] = useState(delay <= 0);
  useEffect(() => {
    const timers = [setTimeout(() => setInTimeout(false), timing.delay + timing.timeout)];
    if (timing.delay > 0) timers.push(setTimeout(() => setInTimeout(true), timing.delay));
    return () => timers.forEach(clearTimeout);
  }, [timing]);
  return children({ isInTimeout });
}
