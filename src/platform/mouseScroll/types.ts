export interface MouseScroll {
  /** Adds mouse drag and wheel scrolling to a horizontal list's `getScrollableNode`. Returns a cleanup function. */
  attach(scroller: unknown): () => void;
}
