import { screen } from '#/platform/screen';

const { width, height } = screen.window();

/** The window size at startup, used until the 3D view is first measured. */
export const initialCanvas = { width, height };
