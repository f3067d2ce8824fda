/** In points, the least that a fingertip hits with ease. */
export const LEAST_TARGET = 44;
