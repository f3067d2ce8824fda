import { ImpactFeedbackStyle, impactAsync } from 'expo-haptics';
import type { Haptics } from './types';

const STYLES = {
  light: ImpactFeedbackStyle.Light,
  medium: ImpactFeedbackStyle.Medium,
  heavy: ImpactFeedbackStyle.Heavy,
};

export const haptics: Haptics = {
  impact(strength) {
    // A device without a motor refuses; there is nothing to tell the user.
    impactAsync(STYLES[strength]).catch(() => {});
  },
};
