/** How far a finger may move during a tap, in points. Phones report every fraction of a point. */
export const TAP_SLOP = 10;
