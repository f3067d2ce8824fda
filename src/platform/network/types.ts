/** Whether the device has a connection at all. It may still lead nowhere. */
export interface Network {
  isConnected(): Promise<boolean>;
  /** Subscribes to connectivity changes. Returns an unsubscribe function. */
  onChange(listener: (connected: boolean) => void): () => void;
}
