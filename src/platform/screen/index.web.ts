import type { Screen, Size } from './types';

// The app fills its page, which on desktop is a phone-sized iframe.
const size = (): Size => ({ width: window.innerWidth, height: window.innerHeight, fontScale: 1 });

export const screen: Screen = {
  window: size,
  screen: size,
  // Browsers lay pages out inside the safe area.
  insets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
  onChange(listener) {
    window.addEventListener('resize', listener);
    return () => window.removeEventListener('resize', listener);
  },
};
