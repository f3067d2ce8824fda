export interface BackButton {
  /** The listener added last is asked first; one that answers true has handled the press. */
  onPress(listener: () => boolean): () => void;
  leaveApp(): void;
}
