import { AccessibilityInfo } from 'react-native';
import type { ScreenReader } from './types';

// React Native has no live regions on an iPhone, and on Android none for a view without a visible style.
export const screenReader: ScreenReader = {
  announce(message) {
    // An iPhone would otherwise drop it for what it is reading, such as the typed text.
    AccessibilityInfo.announceForAccessibilityWithOptions(message, { queue: true });
  },
};
