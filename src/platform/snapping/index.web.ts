import type { ViewStyle } from 'react-native';
import { attachMousePaging } from './attachMousePaging';
import type { Snapping } from './types';

// CSS scroll snap moves one item per swipe.
export const snapping: Snapping = {
  list: () => ({}),
  listStyle: { scrollSnapType: 'y mandatory' } as ViewStyle,
  cellStyle: { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as ViewStyle,
  needsRenderedCells: true,
  attachMousePaging: (scroller, itemHeight) => attachMousePaging(scroller as HTMLElement, itemHeight),
};
