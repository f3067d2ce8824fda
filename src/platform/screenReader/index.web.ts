import type { ScreenReader } from './types';

/** A browser announces each alert in the page by itself. */
export const screenReader: ScreenReader = { announce() {} };
