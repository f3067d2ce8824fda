/** Unhandled promise rejections. */
export interface Rejections {
  onUnhandled(listener: (reason: unknown) => void): void;
}
