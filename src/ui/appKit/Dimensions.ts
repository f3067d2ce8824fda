import { screen } from '#/platform/screen';

/** The size of the window or the screen, read at each call. */
export const Dimensions = { get: (kind: 'window' | 'screen') => screen[kind]() };
