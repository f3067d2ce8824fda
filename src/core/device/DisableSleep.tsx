import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { keepAwake } from '#/platform/keepAwake';

/** Keeps the display awake. Returns a release function. */
type Hold = () => () => void;

const DisableSleepContext = createContext<Hold>(() => () => {});

function createHold(): Hold {
  let held = 0;
  return () => {
    if (held++ === 0) keepAwake.on();
    return () => {
      if (--held === 0) keepAwake.off();
    };
  };
}

export function DisableSleepContextContainer({ children }: { children?: ReactNode }) {
  const [hold] = useState(createHold);
  return <DisableSleepContext value={hold}>{children}</DisableSleepContext>;
}

/** Keeps the display awake while mounted. */
export function DisableSleep() {
  const hold = useContext(DisableSleepContext);
  useEffect(hold, [hold]);
  return null;
}
