/** Minimum touch target size, in points. */
export const LEAST_TARGET = 44;
