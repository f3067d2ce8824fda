import { InteractionManager, type ViewStyle } from 'react-native';
import { attachMousePaging } from './attachMousePaging';
import type { Snapping } from './types';

// Without a deadline, lists render further cells only in idle time. A busy page has none, and a feed cannot snap to
// a cell that is missing.
InteractionManager.setDeadline(16);

// CSS scroll snap moves one item per swipe.
export const snapping: Snapping = {
  list: () => ({}),
  listStyle: { scrollSnapType: 'y mandatory' } as ViewStyle,
  cellStyle: { scrollSnapAlign: 'center', scrollSnapStop: 'always' } as ViewStyle,
  needsRenderedCells: true,
  emitScroll: (scroller) => (scroller as HTMLElement).dispatchEvent(new Event('scroll')),
  attachMousePaging: (scroller, itemHeight) => attachMousePaging(scroller as HTMLElement, itemHeight),
};
