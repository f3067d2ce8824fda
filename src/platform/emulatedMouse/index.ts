import type { EmulatedMouse } from './types';

export const emulatedMouse: EmulatedMouse = { suppress() {} };
