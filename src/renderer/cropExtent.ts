/**
 * Half the extent of a crop's unit cube, plus a margin. A crop starts as the bounds of the place, so the floor and
 * outer walls lie exactly on its faces; without the margin, rounding would cut holes into them.
 */
export const CROP_HALF_EXTENT = 0.5001;
