export interface ScreenReader {
  /** Reads a message aloud, such as an error that has appeared. */
  announce(message: string): void;
}
