import { initialWindowMetrics } from 'react-native-safe-area-context';
import type { SafeArea, Side } from './types';

// The app starts upright, so the insets of the start are those of the upright phone.
const UPRIGHT = initialWindowMetrics?.insets ?? { top: 0, bottom: 0, left: 0, right: 0 };

/** Turned, the notch lies at a side, and both sides keep clear of it. */
const TURNED: Record<Side, number> = {
  top: 0,
  bottom: UPRIGHT.bottom,
  left: UPRIGHT.top,
  right: UPRIGHT.top,
};

export const safeArea: SafeArea = {
  inset: (side, isLandscape = false) => (isLandscape ? TURNED : UPRIGHT)[side],
};
