import type { CheckpointResult, LayerSimulator } from '#/runtime';

/**
 * Decides which frames force a checkpoint, and responds to each save request with the result of the checkpoint that
 * covers it.
 */
export class CheckpointRequests {
  private isForced = false;
  private needsResponse = false;
  private forcedInFlight = 0;
  private hasLastForcedFailed = false;

  constructor(
    private readonly simulator: Pick<LayerSimulator, 'postUpdate'>,
    private readonly respond: (result: CheckpointResult) => void,
  ) {}

  /** Forces the next frame's checkpoint. */
  force({ withResponse = false } = {}): void {
    this.isForced = true;
    this.needsResponse ||= withResponse;
  }

  /** Returns true while a forced checkpoint is waiting, running or has failed. */
  isOutstanding(): boolean {
    return this.isForced || this.forcedInFlight > 0 || this.hasLastForcedFailed;
  }

  /** Call at the end of each frame. Resolves when the checkpoint, if one is written, has settled. */
  flush(): Promise<CheckpointResult> {
    if (!this.isForced) return this.simulator.postUpdate(false);
    // Tie the request to this call: an older save that finishes first does not contain the latest edits.
    const { needsResponse } = this;
    this.isForced = false;
    this.needsResponse = false;
    this.forcedInFlight++;
    return this.simulator.postUpdate(true).then((result) => {
      this.forcedInFlight--;
      this.hasLastForcedFailed = result === 'failed';
      if (needsResponse) this.respond(result);
      return result;
    });
  }
}
