import { Emitter } from '#/platform/events/Emitter';

type Callback = () => void;

/** A countdown in seconds, advanced by its owner. */
export class Timer {
  private readonly emitter = new Emitter<{ timeUp: [] }>();
  /** Ordered by time. */
  private readonly progress: Array<{ time: number; callback: Callback }> = [];
  private nextProgress = 0;
  private running = false;
  private repeats = 0;
  private elapsed = 0;

  constructor(private total: number) {}

  /** Adds a callback that runs whenever the countdown expires. */
  addTimeUpEvent(callback: Callback): void {
    this.emitter.on('timeUp', callback);
  }

  /** Adds a callback that runs once per countdown, after `time` seconds. */
  addProgressEventAtTime(time: number, callback: Callback): void {
    this.progress.push({ time, callback });
    this.progress.sort((a, b) => a.time - b.time);
  }

  /** Starts from zero, even if already running, and repeats `repeats` times. */
  start(repeats = 0): void {
    this.repeats = repeats;
    this.running = true;
    this.elapsed = 0;
    this.nextProgress = 0;
  }

  /** Fires at most once per update, so a long step causes no burst. */
  update(seconds: number): void {
    if (!this.running) return;
    this.elapsed += seconds;
    // A callback may stop or restart the countdown, so state is re-read after each one.
    while (this.running) {
      const event = this.progress[this.nextProgress];
      if (!event || event.time > this.elapsed) break;
      this.nextProgress++;
      event.callback();
    }
    if (!this.running || this.elapsed < this.total) return;

    if (this.repeats > 0) {
      this.repeats--;
      this.elapsed = this.total > 0 ? this.elapsed % this.total : 0;
      this.nextProgress = 0;
    } else {
      this.running = false;
      this.elapsed = this.total;
    }
    this.emitter.emit('timeUp');
  }

  isRunning(): boolean {
    return this.running;
  }

  forceStop(): void {
    this.running = false;
  }

  setTotalTime(seconds: number): void {
    this.total = seconds;
  }

  /** From 0 to 1. */
  getProgress(): number {
    return this.total > 0 ? Math.min(this.elapsed / this.total, 1) : 1;
  }
}
