import type { Sounds } from './types';

/** The native renderer has no audio. */
export const sounds: Sounds = {};
