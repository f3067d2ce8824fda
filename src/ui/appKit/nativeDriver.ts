import { device } from '#/platform/device';

/** Whether animations run off the JS thread. Not supported on web. */
export const NATIVE_DRIVER = device.os !== 'web';
