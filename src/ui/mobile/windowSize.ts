import { screen } from '#/platform/screen';

/** The window as it is when the app loads. */
export const windowSize = screen.window();
