import { Timer } from '#/runtime';

/** Saves at most once per period, and only after a change. */
export class CropSavePoll {
  private readonly timer: Timer;
  private isDirty = false;

  constructor(periodSeconds: number, save: () => void) {
    this.timer = new Timer(periodSeconds);
    this.timer.addTimeUpEvent(() => {
      if (!this.isDirty) return;
      this.isDirty = false;
      save();
    });
    this.timer.start(Number.POSITIVE_INFINITY);
  }

  update(deltaSeconds: number): void {
    this.timer.update(deltaSeconds);
  }

  makeDirty(): void {
    this.isDirty = true;
  }
}
