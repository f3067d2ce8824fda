import type { Transcoder } from './types';

/** Phones record H.264. */
export const transcoder: Transcoder = { makePlayable: async () => {} };
