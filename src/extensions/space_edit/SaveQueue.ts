import type { ApolloClient } from '@apollo/client';
import { trackWrite } from '#/data/client/pendingWrites';

/** Runs one save at a time, so that an older one cannot overwrite a newer one. Only the latest save waits. */
export class SaveQueue {
  private next: (() => Promise<void>) | null = null;
  private isRunning = false;
  private drained: Promise<void> = Promise.resolve();

  constructor(private readonly client: ApolloClient | null | undefined) {}

  /** `save` handles its own failures. */
  push(save: () => Promise<void>): void {
    this.next = save;
    if (this.isRunning) return;
    this.drained = this.drain();
    // The viewer confirms a checkpoint only after all pending writes, and a waiting save is one of them.
    if (this.client) trackWrite(this.client, this.drained);
  }

  /** Resolves when no save runs or waits. */
  settled(): Promise<void> {
    return this.drained;
  }

  private async drain(): Promise<void> {
    this.isRunning = true;
    try {
      for (let save = this.next; save; save = this.next) {
        this.next = null;
        await save();
      }
    } finally {
      this.isRunning = false;
    }
  }
}
