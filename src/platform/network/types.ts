/** Network connectivity. A connection does not guarantee internet access. */
export interface Network {
  isConnected(): Promise<boolean>;
  /** Subscribes to connectivity changes. A phone also reports the current state. Returns an unsubscribe function. */
  onChange(listener: (connected: boolean) => void): () => void;
}
