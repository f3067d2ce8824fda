import type { Sounds } from './types';

/** The phone's renderer has no audio. */
export const sounds: Sounds = {};
