import type { Snapping } from './types';

export const snapping: Snapping = {
  list: (itemHeight) => ({
    snapToInterval: itemHeight,
    snapToAlignment: 'center',
    decelerationRate: 0.6,
  }),
};
