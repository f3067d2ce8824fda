import type { Screen, Size } from './types';

// The app fills its page, and on a monitor that page is a frame as large as a phone.
const size = (): Size => ({ width: window.innerWidth, height: window.innerHeight, fontScale: 1 });

export const screen: Screen = {
  window: size,
  screen: size,
  onChange(listener) {
    window.addEventListener('resize', listener);
    return () => window.removeEventListener('resize', listener);
  },
  statusBarHeight: 0,
};
