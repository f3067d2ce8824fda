import type { FlagStore } from './FlagStore';
import type { RemoteFlags } from './types';

/** Flags from a service without per-user targeting. */
export function createRemoteFlags(flagStore: FlagStore, configure: RemoteFlags['configure']): RemoteFlags {
  const variation = <T>(name: string, defaultValue: T) => flagStore.read(name, defaultValue);
  return {
    configure,
    identify() {},
    boolVariation: variation,
    floatVariation: variation,
    stringVariation: variation,
    addListener: (name, listener) => flagStore.addListener(name, listener),
    removeListener: (name, listener) => flagStore.removeListener(name, listener),
  };
}
