/** Whether the device has a connection at all. It may still lead nowhere. */
export interface Network {
  isConnected(): Promise<boolean>;
  /** Calls the listener at each change; the result ends it. */
  onChange(listener: (connected: boolean) => void): () => void;
}
