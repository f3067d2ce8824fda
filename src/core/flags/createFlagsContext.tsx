import { createContext, type ReactNode, useSyncExternalStore } from 'react';
import { FlagsManager, type FlagsState } from './FlagsManager';
import type { FlagSet } from './makeFlag';

interface ProviderProps<Set extends FlagSet> {
  manager: FlagsManager<Set>;
  children?: ReactNode;
}

/** Creates a context and a provider for these flags. Without a provider, every flag has its default. */
export function createFlagsContext<Set extends FlagSet>(flags: Set) {
  const context = createContext<FlagsState<Set>>(new FlagsManager(flags).getState());

  // biome-ignore lint/correctness/noComponentHookFactories: called once for a set of flags, when its module loads
  function Provider({ manager, children }: ProviderProps<Set>) {
    const state = useSyncExternalStore(manager.subscribe, manager.getState, manager.getState);
    return <context.Provider value={state}>{children}</context.Provider>;
  }

  return { context, provider: Provider };
}
