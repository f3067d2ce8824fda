import { screen } from '#/platform/screen';

const { width, height } = screen.window();

/** The size of the window at the start. It stands until the first size of the 3D view is known. */
export const initialCanvas = { width, height };
