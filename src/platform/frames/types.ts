/** Animation frame scheduling. */
export interface Frames {
  /** Calls once before the next frame is drawn, with the time in milliseconds. */
  request(callback: (time: number) => void): number;
  cancel(handle: number): void;
}
