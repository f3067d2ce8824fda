import { device } from '#/platform/device';
import { screen } from '#/platform/screen';
import type { Side } from '#/platform/screen/types';

const BELOW_STATUS_BAR = 10;

/** Returns the safe area inset for one side of the screen. */
export function getSafeAreaViewInset(side: Side, isLandscape = false): number {
  const insets = screen.insets();
  if (device.os !== 'ios') return side === 'top' ? insets.top + BELOW_STATUS_BAR : 0;
  if (!isLandscape || side === 'bottom') return insets[side];
  // The app is portrait only. In landscape the notch is on one side; both sides are inset.
  return side === 'top' ? 0 : insets.top;
}
