import { WindowSize } from '../appKit/WindowSize';

/** The window size at startup, used until the 3D view is first measured. */
export const initialCanvas = {
  get width() {
    return WindowSize.window.width;
  },
  get height() {
    return WindowSize.window.height;
  },
};
