import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { keepAwake } from '#/platform/keepAwake';

/** Adds one element that needs the display; the result takes it away again. */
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

/** Keeps the display lit for as long as it is shown. */
export function DisableSleep() {
  const hold = useContext(DisableSleepContext);
  useEffect(hold, [hold]);
  return null;
}
