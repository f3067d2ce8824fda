import { Heap } from './Heap';

export interface ScheduledEvent {
  readonly time: number;
  readonly order: number;
  readonly onComplete: () => void;
  isCancelled: boolean;
}

/** Runs callbacks at scheduled times, in seconds. The subclass advances the clock. */
export abstract class Scheduler {
  private now = 0;
  private count = 0;
  private done: ScheduledEvent[] = [];
  private readonly waiting = new Heap<ScheduledEvent>(
    (a, b) => a.time < b.time || (a.time === b.time && a.order < b.order),
  );

  /** If time rewinds by at most `_rollbackMemory` seconds, callbacks that ran in that span are rescheduled. */
  constructor(public _rollbackMemory: number) {}

  /** Without a delay the callback runs at the next update. */
  schedule({ delay = 0, onComplete }: { delay?: number; onComplete: () => void }): ScheduledEvent {
    const event = { time: this.now + delay, order: this.count++, onComplete, isCancelled: false };
    this.waiting.push(event);
    return event;
  }

  cancelEvent(event: ScheduledEvent): void {
    event.isCancelled = true;
  }

  _updateTime(now: number): void {
    if (now < this.now) this.rollBack(now);
    this.now = now;
    // Events scheduled by a callback sort after everything that is due, and wait for the next update.
    const firstNew = this.count;
    for (;;) {
      const next = this.waiting.tryPeek();
      if (!next || next.time > now || next.order >= firstNew) break;
      this.waiting.pop();
      if (next.isCancelled) continue;
      if (this._rollbackMemory > 0) this.remember(next);
      next.onComplete();
    }
  }

  _onUnregister(): void {
    this.waiting.clear();
    this.done = [];
  }

  private remember(event: ScheduledEvent): void {
    this.done = this.done.filter(({ time }) => time >= this.now - this._rollbackMemory);
    this.done.push(event);
  }

  private rollBack(now: number): void {
    this.waiting.pushAll(this.done.filter(({ time }) => time > now));
    this.done = this.done.filter(({ time }) => time <= now);
  }
}
