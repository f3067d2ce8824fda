/** Addresses that come into the app, and those that it opens outside. */
export interface Links {
  /** The address that started the app. Given once in a run, then nothing. */
  initialUrl(): Promise<string | undefined>;
  onUrl(listener: (url: string) => void): () => void;
  open(url: string): Promise<void>;
  /** The page of this app in the settings of the system. */
  openSettings(): Promise<void>;
}
