import { device } from '#/platform/device';

/** Whether the capture screen has a minimap and a brightness switch. */
export const hasCaptureTools = (flags: { useNewARViewOnAndroid?: unknown }): boolean =>
  device.os === 'ios' || flags.useNewARViewOnAndroid === true;
