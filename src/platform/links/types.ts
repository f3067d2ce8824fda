/** Addresses that come into the app, and those that it opens outside. */
export interface Links {
  /** Called when the app starts: from then on no link is lost, whoever follows it and when. */
  collect(): void;
  /**
   * Calls the listener for every link that comes into the app, first for those that nobody has followed yet. The one
   * that started the app is among them, once in a run. The result ends it.
   */
  onUrl(listener: (url: string) => void): () => void;
  open(url: string): Promise<void>;
  /** The page of this app in the settings of the system. */
  openSettings(): Promise<void>;
}
