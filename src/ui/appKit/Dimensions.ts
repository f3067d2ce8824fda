import { device } from '#/platform/device';
import { screen } from '#/platform/screen';

/** Devices whose reported window height excludes the status bar. */
const WITHOUT_STATUS_BAR = new Set([
  'galaxy s10',
  'galaxy s10e',
  'galaxy s10+',
  'huawei p30 pro',
  'oneplus 7',
  'pixel 3 xl',
  'redmi note 7',
]);

let cachedExcludedHeight: number | undefined;

/** Height that the system excludes from the window. Cached, since the device model never changes. */
function getExcludedHeight(): number {
  if (cachedExcludedHeight !== undefined) return cachedExcludedHeight;
  // Remote debuggers, detected by `atob`, cannot make synchronous native calls.
  const canQueryDevice = device.os === 'android' && typeof globalThis.atob !== 'function';
  const listed =
    canQueryDevice &&
    [device.name(), device.model()].some((name) => WITHOUT_STATUS_BAR.has((name ?? '').toLowerCase()));
  cachedExcludedHeight = listed ? screen.statusBarHeight : 0;
  return cachedExcludedHeight;
}

/** The size available for layout. */
export const Dimensions = {
  get(kind: 'window' | 'screen'): { width: number; height: number } {
    const { width, height } = screen[kind]();
    return { width, height: height + getExcludedHeight() };
  },
};
