import { screen } from '#/platform/screen';

const { width, height } = screen.window();

/** The window at the start of the app. */
export const WindowSize = { window: { width, height }, isSmallDevice: width < 375 };
