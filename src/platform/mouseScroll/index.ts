import type { MouseScroll } from './types';

// Fingers need no help.
export const mouseScroll: MouseScroll = { follow: () => () => {} };
