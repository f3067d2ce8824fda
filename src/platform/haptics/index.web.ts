import type { Haptics } from './types';

const DURATION_MS = { light: 8, medium: 15, heavy: 25 };

export const haptics: Haptics = {
  impact(strength) {
    navigator.vibrate?.(DURATION_MS[strength]);
  },
};
