import { initialWindowMetrics } from 'react-native-safe-area-context';
import { screen } from '../screen';
import type { SafeArea, Side } from './types';

// The app launches in portrait, so the initial insets are the portrait insets.
const WINDOW = initialWindowMetrics?.insets ?? { top: 0, bottom: 0, left: 0, right: 0 };
const PORTRAIT = { ...WINDOW, bottom: WINDOW.bottom - screen.navigationBarHeight };

/** In landscape the notch is on one side; both sides are inset. */
const LANDSCAPE: Record<Side, number> = {
  top: 0,
  bottom: PORTRAIT.bottom,
  left: PORTRAIT.top,
  right: PORTRAIT.top,
};

export const safeArea: SafeArea = {
  inset: (side, isLandscape = false) => (isLandscape ? LANDSCAPE : PORTRAIT)[side],
};
