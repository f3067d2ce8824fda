/** Incoming deep links and opening of external URLs. */
export interface Links {
  /** Called when the app starts: from then on no link is lost, whoever follows it and when. */
  collect(): void;
  /**
   * Subscribes to incoming links, starting with queued ones, including the launch URL (once per run). Returns an
   * unsubscribe function.
   */
  onUrl(listener: (url: string) => void): () => void;
  open(url: string): Promise<void>;
  /** The page of this app in the settings of the system. */
  openSettings(): Promise<void>;
}
