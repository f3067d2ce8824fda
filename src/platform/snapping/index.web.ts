import type { ViewStyle } from 'react-native';
import { followMouse } from './followMouse';
import type { Snapping } from './types';

// CSS scroll snap moves one item per swipe.
export const snapping: Snapping = {
  list: () => ({}),
  listStyle: { scrollSnapType: 'y mandatory' } as ViewStyle,
  cellStyle: { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as ViewStyle,
  needsRenderedCells: true,
  followMouse: (scroller, itemHeight) => followMouse(scroller as HTMLElement, itemHeight),
};
