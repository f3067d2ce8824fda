/** The number of frames between two checks. */
const SAMPLE_FRAMES = 40;
const SLOW_FRAME_MS = 22;

/** The pixel ratio of a moving 3D view. It is lowered while that makes the device faster. */
export class AdaptivePixelRatio {
  value: number;
  private readonly min: number;
  private frameTimes: number[] = [];
  private slowFrameMs = SLOW_FRAME_MS;
  /** The usual frame time at the maximum. */
  private maxFrameMs = 0;

  constructor(
    readonly max: number,
    min: number,
  ) {
    this.value = max;
    this.min = Math.min(min, max);
  }

  addFrame(milliseconds: number): void {
    this.frameTimes.push(milliseconds);
    if (this.frameTimes.length < SAMPLE_FRAMES) return;
    // The median, since one long stall, such as a model load, says nothing about the frame rate.
    const frameMs = this.frameTimes.sort((a, b) => a - b)[SAMPLE_FRAMES / 2] ?? 0;
    this.frameTimes = [];
    if (frameMs <= this.slowFrameMs) return;
    if (this.value === this.max) this.maxFrameMs = frameMs;
    if (this.value > this.min) {
      this.value = Math.max(this.min, this.value * 0.7);
    } else if (frameMs > 0.9 * this.maxFrameMs) {
      // An iPhone in low power mode shows 30 frames a second at any resolution.
      this.value = this.max;
      this.slowFrameMs = 1.3 * frameMs;
    }
  }
}
