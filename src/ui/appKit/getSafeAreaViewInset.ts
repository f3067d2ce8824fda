import { device } from '#/platform/device';
import { safeArea } from '#/platform/safeArea';
import type { Side } from '#/platform/safeArea/types';
import { screen } from '#/platform/screen';

const BELOW_STATUS_BAR = 10;

/** Returns the safe area inset for one side of the screen. */
export function getSafeAreaViewInset(side: Side, isLandscape = false): number {
  if (device.os === 'ios') return safeArea.inset(side, isLandscape);
  return side === 'top' ? screen.statusBarHeight + BELOW_STATUS_BAR : 0;
}
