import type { DebugKeys } from './types';

/** No keyboard shortcut on native. */
export const debugKeys: DebugKeys = { onPress: () => () => {} };
