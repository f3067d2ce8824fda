import type { FlatListProps, ViewStyle } from 'react-native';

/** How a vertical list is made to come to rest on one of its items, all of one height. */
export interface Snapping {
  list(
    itemHeight: number,
  ): Pick<FlatListProps<unknown>, 'snapToInterval' | 'snapToAlignment' | 'decelerationRate'>;
  /** Goes to the list itself, and to each of its cells. */
  listStyle?: ViewStyle;
  cellStyle?: ViewStyle;
  /** Where there are mice: lets one page as a finger does, in what `getScrollableNode` of the list gives. */
  followMouse?(scroller: unknown, itemHeight: number): () => void;
  /** The list snaps only to cells that are rendered, even in the middle of a programmatic scroll. */
  needsRenderedCells?: boolean;
}
