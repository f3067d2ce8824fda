import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { keepAwake } from '#/platform/keepAwake';

/** Keeps the display awake. Returns a release function. */
type AcquireWakeLock = () => () => void;

const DisableSleepContext = createContext<AcquireWakeLock>(() => () => {});

function createWakeLock(): AcquireWakeLock {
  let count = 0;
  return () => {
    if (count++ === 0) keepAwake.on();
    return () => {
      if (--count === 0) keepAwake.off();
    };
  };
}

export function DisableSleepContextContainer({ children }: { children?: ReactNode }) {
  const [acquire] = useState(createWakeLock);
  return <DisableSleepContext value={acquire}>{children}</DisableSleepContext>;
}

/** Keeps the display awake while mounted. */
export function DisableSleep() {
  const acquire = useContext(DisableSleepContext);
  useEffect(acquire, [acquire]);
  return null;
}
