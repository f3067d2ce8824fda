/*
 * Binds the whole flag set to one React context, and owns the manager that feeds it. The manager
 * starts as the signed-out user.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { createFlagsContext } from './createFlagsContext';
import { type FlagOverrides, FlagsManager, LOGGED_OUT_USER, type RemoteFlags } from './FlagsManager';
import { flagSet } from './flagSet';

const { context: FlagsContext, provider: FlagsProvider } = createFlagsContext(flagSet);

export { FlagsContext, FlagsProvider };

export type AppFlagsManager = FlagsManager<typeof flagSet>;

interface Props {
  persistentFlags: FlagOverrides;
  remoteFlags: RemoteFlags;
  children?: ReactNode;
}

/** Provides the app's single flags manager. */
export function FlagsContextContainer({ persistentFlags, remoteFlags, children }: Props) {
  // The initializer runs on mount only, since constructing a manager starts its reads and the
  // remote connection. Later changes to either prop have no effect.
  const [manager] = useState(() => new FlagsManager(flagSet, persistentFlags, remoteFlags, LOGGED_OUT_USER));
  useEffect(() => manager.setUserProperties(LOGGED_OUT_USER), [manager]);
  return <FlagsProvider manager={manager}>{children}</FlagsProvider>;
}
