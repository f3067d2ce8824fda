import type { AppFlagsManager } from './FlagsContext';
import { FlagsManager } from './FlagsManager';
import { type FlagName, type FlagValues, flagSet } from './flagSet';
import { makeFlag } from './makeFlag';

/** Creates a flags manager without storage or a service, for pages and tests. `values` override the defaults. */
export function createLocalFlagsManager(values: Partial<FlagValues> = {}): AppFlagsManager {
  const flags = { ...flagSet };
  for (const name of Object.keys(flagSet) as FlagName[]) {
    const value = values[name];
    if (value !== undefined) Object.assign(flags, { [name]: makeFlag(value) });
  }
  return new FlagsManager(flags);
}
