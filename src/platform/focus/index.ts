import type { Focus } from './types';

export const focus: Focus = { current: () => undefined, trap: () => () => {} };
