export interface BackButton {
  /** Listeners run newest first; returning true marks the press as handled. */
  onPress(listener: () => boolean): () => void;
  exitApp(): void;
}
