import { screen } from '#/platform/screen';

const { width, height } = screen.window();

/** The window size at app start. */
export const WindowSize = { window: { width, height }, isSmallDevice: width < 375 };
