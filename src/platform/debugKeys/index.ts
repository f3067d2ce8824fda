import type { DebugKeys } from './types';

/** Phones have fingers. */
export const debugKeys: DebugKeys = { onPress: () => () => {} };
