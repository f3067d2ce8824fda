import { device } from '#/platform/device';

/** Whether animations run beside the script thread. A browser has one thread for both. */
export const NATIVE_DRIVER = device.os !== 'web';
