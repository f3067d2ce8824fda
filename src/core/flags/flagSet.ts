import { ComposerFlags } from './ComposerFlags';
import { Flags } from './Flags';
import type { ValuesOf } from './makeFlag';
import { WebFlags } from './WebFlags';

/** Every flag there is. */
export const flagSet = { ...Flags, ...WebFlags, ...ComposerFlags };

export type FlagName = keyof typeof flagSet;

/** Flag name to the value in force. */
export type FlagValues = ValuesOf<typeof flagSet>;
