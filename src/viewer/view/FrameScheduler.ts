const HIDDEN_INTERVAL_MS = 1000;

type Callback = (time: number) => void;

/**
 * Schedules animation frames. In a hidden document it falls back to one frame a second, which keeps the room
 * connection alive.
 */
export class FrameScheduler {
  private readonly callbacks = new Map<number, Callback>();
  private nextHandle = 1;
  private unschedule: (() => void) | undefined;

  request(callback: Callback): number {
    this.callbacks.set(this.nextHandle, callback);
    this.unschedule ??= this.schedule();
    return this.nextHandle++;
  }

  cancel(handle: number): void {
    this.callbacks.delete(handle);
  }

  /** Runs the next frame now. Call it when the document's visibility changes. */
  readonly flush = (): void => {
    this.unschedule?.();
    this.unschedule = undefined;
    const due = [...this.callbacks.values()];
    this.callbacks.clear();
    for (const callback of due) callback(performance.now());
  };

  private schedule(): () => void {
    if (document.hidden) {
      const timer = setTimeout(this.flush, HIDDEN_INTERVAL_MS);
      return () => clearTimeout(timer);
    }
    const frame = requestAnimationFrame(this.flush);
    return () => cancelAnimationFrame(frame);
  }
}
