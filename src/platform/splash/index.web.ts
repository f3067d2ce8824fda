import type { Splash } from './types';

/** A page has none. */
export const splash: Splash = { keep() {}, hide() {} };
