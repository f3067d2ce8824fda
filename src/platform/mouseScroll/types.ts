export interface MouseScroll {
  /**
   * Lets a mouse move a row that scrolls sideways, by drags and by its wheel, as a finger would. Takes what
   * `getScrollableNode` of a list gives; the result ends it.
   */
  follow(scroller: unknown): () => void;
}
