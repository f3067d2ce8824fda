import type { ApolloClient } from '@apollo/client';
import { trackWrite } from '#/data/client/pendingWrites';

/** Runs one save at a time, so that an older one cannot overwrite a newer one. Only the latest save waits. */
export class SaveQueue {
  private next: (() => Promise<void>) | null = null;
  private isRunning = false;

  constructor(private readonly client: ApolloClient | null | undefined) {}

  /** `save` handles its own failures. */
  push(save: () => Promise<void>): void {
    this.next = save;
    if (this.isRunning) return;
    const drained = this.drain();
    // The viewer confirms a checkpoint only after all pending writes, and a waiting save is one of them.
    if (this.client) trackWrite(this.client, drained);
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
