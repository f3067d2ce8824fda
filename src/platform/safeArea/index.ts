import { initialWindowMetrics } from 'react-native-safe-area-context';
import type { SafeArea, Side } from './types';

// The app launches in portrait, so the initial insets are the portrait insets.
const PORTRAIT = initialWindowMetrics?.insets ?? { top: 0, bottom: 0, left: 0, right: 0 };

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
