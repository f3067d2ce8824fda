import { PixelRatio, Platform } from 'react-native';
import type { Snapping } from './types';

/** Android rounds snap points down to whole pixels. With an interval, that error would add up from item to item. */
function getSnapPoints(itemHeight: number, count: number) {
  if (Platform.OS !== 'android') return { snapToInterval: itemHeight };
  const halfPixel = 0.5 / PixelRatio.get();
  return { snapToOffsets: Array.from({ length: count }, (_, index) => index * itemHeight + halfPixel) };
}

export const snapping: Snapping = {
  list: (itemHeight, count) => ({
    ...getSnapPoints(itemHeight, count),
    snapToAlignment: 'center',
    decelerationRate: 0.6,
  }),
};
