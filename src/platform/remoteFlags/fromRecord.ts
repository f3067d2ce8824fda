import type { FlagRecord } from './FlagRecord';
import type { RemoteFlags } from './types';

/** Flags from a service without per-user targeting. */
export function fromRecord(record: FlagRecord, configure: RemoteFlags['configure']): RemoteFlags {
  const variation = async <T>(name: string, defaultValue: T) => record.read(name, defaultValue);
  return {
    configure,
    identify() {},
    boolVariation: variation,
    floatVariation: variation,
    stringVariation: variation,
    addListener: (name, listener) => record.addListener(name, listener),
    removeListener: (name, listener) => record.removeListener(name, listener),
  };
}
