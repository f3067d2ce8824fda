import { ComposerFlags } from './ComposerFlags';
import { Flags } from './Flags';
import type { ValuesOf } from './makeFlag';
import { WebFlags } from './WebFlags';

/** All flags. */
export const flagSet = { ...Flags, ...WebFlags, ...ComposerFlags };

export type FlagName = keyof typeof flagSet;

/** Maps flag names to their current values. */
export type FlagValues = ValuesOf<typeof flagSet>;
