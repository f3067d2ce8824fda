import type { Focus } from './types';

export const focus: Focus = { current: () => undefined, isInField: () => false, trap: () => () => {} };
