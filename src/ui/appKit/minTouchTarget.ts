/** Minimum touch target size, in points. */
export const MIN_TOUCH_TARGET = 44;
