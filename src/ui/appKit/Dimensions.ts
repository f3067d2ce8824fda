import { device } from '#/platform/device';
import { screen } from '#/platform/screen';

/** Devices whose window height leaves out the status bar. */
const WITHOUT_STATUS_BAR = new Set([
  'galaxy s10',
  'galaxy s10e',
  'galaxy s10+',
  'huawei p30 pro',
  'oneplus 7',
  'pixel 3 xl',
  'redmi note 7',
]);

let missing: number | undefined;

/** The height that the system leaves out. The device stays the same for the whole run, so it is asked once. */
function missingHeight(): number {
  if (missing !== undefined) return missing;
  // Scripts that run in a debugger far from the device have a base-64 decoder and cannot ask it at once.
  const canAsk = device.os === 'android' && typeof globalThis.atob !== 'function';
  const listed =
    canAsk &&
    [device.name(), device.model()].some((name) => WITHOUT_STATUS_BAR.has((name ?? '').toLowerCase()));
  missing = listed ? screen.statusBarHeight : 0;
  return missing;
}

/** The size that there is to lay out in. */
export const Dimensions = {
  get(kind: 'window' | 'screen'): { width: number; height: number } {
    const { width, height } = screen[kind]();
    return { width, height: height + missingHeight() };
  },
};
