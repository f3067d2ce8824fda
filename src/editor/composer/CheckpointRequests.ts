import type { CheckpointResult, LayerSimulator } from '#/runtime';

/** Decides which frames force a checkpoint, and answers the app's save requests with the result that covers them. */
export class CheckpointRequests {
  private isForced = false;
  private isReplyOwed = false;
  private forcedInFlight = 0;
  private hasLastForcedFailed = false;

  constructor(
    private readonly simulator: Pick<LayerSimulator, 'postUpdate'>,
    private readonly reply: (result: CheckpointResult) => void,
  ) {}

  /** Forces the next frame's checkpoint. */
  force({ withReply = false } = {}): void {
    this.isForced = true;
    this.isReplyOwed ||= withReply;
  }

  /** Returns true while a forced checkpoint is waiting, running or has failed. */
  isOutstanding(): boolean {
    return this.isForced || this.forcedInFlight > 0 || this.hasLastForcedFailed;
  }

  /** Call at the end of each frame. Resolves when the checkpoint, if one is written, has settled. */
  flush(): Promise<CheckpointResult> {
    if (!this.isForced) return this.simulator.postUpdate(false);
    // The request belongs to this very call: an older save that ends first does not hold the latest edits.
    const { isReplyOwed } = this;
    this.isForced = false;
    this.isReplyOwed = false;
    this.forcedInFlight++;
    return this.simulator.postUpdate(true).then((result) => {
      this.forcedInFlight--;
      this.hasLastForcedFailed = result === 'failed';
      if (isReplyOwed) this.reply(result);
      return result;
    });
  }
}
