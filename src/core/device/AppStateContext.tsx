import { createContext, type ReactNode, useEffect, useMemo, useState } from 'react';
import { appState as platform } from '#/platform/appState';

/** The app state: "active", "background" or "inactive". */
export const AppStateContext = createContext({ appState: platform.current() });

export function AppStateContextContainer({ children }: { children?: ReactNode }) {
  const [appState, setAppState] = useState(platform.current);
  useEffect(() => platform.onChange(setAppState), []);
  const value = useMemo(() => ({ appState }), [appState]);
  return <AppStateContext value={value}>{children}</AppStateContext>;
}
