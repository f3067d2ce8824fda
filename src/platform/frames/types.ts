/** Animation frame scheduling. */
export interface Frames {
  /** Calls back once before the next frame, with the time in milliseconds. */
  request(callback: (time: number) => void): number;
  cancel(handle: number): void;
}
