/** The number of frames between two checks. */
const SAMPLE_FRAMES = 40;
const SLOW_FRAME_MS = 22;
/** Longer than a frame of a browser that limits itself to 30 frames a second, as an iPhone does in low power mode. */
const LIMITED_FRAME_MS = 40;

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
    const sorted = this.frameTimes.sort((a, b) => a - b);
    const frameMs = sorted[SAMPLE_FRAMES / 2] ?? 0;
    const fastFrameMs = sorted[SAMPLE_FRAMES / 10] ?? 0;
    this.frameTimes = [];
    if (frameMs <= this.slowFrameMs) return;
    if (this.value === this.max) this.maxFrameMs = frameMs;
    if (this.value > this.min) {
      this.value = Math.max(this.min, this.value * 0.7);
    } else if (fastFrameMs > SLOW_FRAME_MS && frameMs > 0.9 * this.maxFrameMs && frameMs < LIMITED_FRAME_MS) {
      // The lower resolution did not help. A device that is only busy loading also has some fast or much slower frames.
      this.value = this.max;
      this.slowFrameMs = LIMITED_FRAME_MS;
    }
  }
}
