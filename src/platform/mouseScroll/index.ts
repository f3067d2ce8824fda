import type { MouseScroll } from './types';

// No-op on touch devices.
export const mouseScroll: MouseScroll = { attach: () => () => {} };
