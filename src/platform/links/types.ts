/** Incoming deep links and opening of external URLs. */
export interface Links {
  /** Call at startup to queue links until there is a subscriber. */
  collect(): void;
  /**
   * Subscribes to incoming links, starting with queued ones, including the launch URL (once per run). Returns an
   * unsubscribe function.
   */
  onUrl(listener: (url: string) => void): () => void;
  open(url: string): Promise<void>;
  /** Opens the app's page in the system settings. */
  openSettings(): Promise<void>;
}
