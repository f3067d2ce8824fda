import type { Screen, Size } from './types';

// The app fills its page, which on desktop is a phone-sized iframe.
const size = (): Size => ({ width: window.innerWidth, height: window.innerHeight, fontScale: 1 });

export const screen: Screen = {
  window: size,
  screen: size,
  onChange(listener) {
    window.addEventListener('resize', listener);
    return () => window.removeEventListener('resize', listener);
  },
  statusBarHeight: 0,
  navigationBarHeight: 0,
};
