import type { FlatListProps, ViewStyle } from 'react-native';

/** Snaps a vertical list to its items, which all have the same height. */
export interface Snapping {
  list(
    itemHeight: number,
    count: number,
  ): Pick<
    FlatListProps<unknown>,
    'snapToInterval' | 'snapToOffsets' | 'snapToAlignment' | 'decelerationRate'
  >;
  /** Styles for the list and for each of its cells. */
  listStyle?: ViewStyle;
  cellStyle?: ViewStyle;
  /** Web only: adds mouse paging to the list's `getScrollableNode`. Returns a cleanup function. */
  attachMousePaging?(scroller: unknown, itemHeight: number): () => void;
  /** Web only: reports the offset of the list's `getScrollableNode` now. The browser does so in the next frame. */
  emitScroll?(scroller: unknown): void;
  /** The list snaps only to cells that are rendered, even in the middle of a programmatic scroll. */
  needsRenderedCells?: boolean;
}
