import { screen } from '#/platform/screen';

let first: { width: number; height: number } | undefined;

/** The window size when it is first needed. A phone's window is not measured yet while modules load. */
export const WindowSize = {
  get window() {
    first ??= screen.window();
    return first;
  },
  get isSmallDevice() {
    return WindowSize.window.width < 375;
  },
};
