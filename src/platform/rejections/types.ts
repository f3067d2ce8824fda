/** Failures of promises that nobody has handled. */
export interface Rejections {
  onUnhandled(listener: (reason: unknown) => void): void;
}
