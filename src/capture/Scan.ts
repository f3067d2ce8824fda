import type { CaptureUploads } from '#/app/contexts/UploadManagerContext';
import { ChannelLogger } from '#/runtime/logging/log';
import { getStopReason } from './captureLimits';
import type { StopScanningReason } from './StopScanningReasons';

const log = new ChannelLogger('Capture');

const FREE_SPACE_CHECK_INTERVAL_MS = 3000;

export interface ScanDependencies
  extends Pick<
    CaptureUploads,
    'beginMapping' | 'endMapping' | 'hasVideo' | 'deleteSession' | 'resetSession'
  > {
  /** Free device storage, in bytes. */
  freeSpace(): Promise<number>;
  /** Called with a finished capture. */
  onEnd(identifier: string, reason: StopScanningReason): void;
  /** Called when nothing could be stored. The next capture can begin. */
  onEmpty(): void;
}

/** A capture, from the record press until its files are complete. The recording is kept whatever ends it. */
export class Scan {
  /** Resolves to the capture's identifier. */
  private started: Promise<string> | null = null;
  private ended: Promise<string | undefined> | null = null;
  private isDiscarded = false;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly deps: ScanDependencies) {}

  phase: 'ready' | 'running' | 'ending' | 'over' = 'ready';

  /** Whether there is enough free storage to start. */
  async hasSpace(): Promise<boolean> {
    return getStopReason({ freeSpace: await this.deps.freeSpace() }) === undefined;
  }

  /** Rejects if recording cannot start; it can then be retried. */
  async begin(): Promise<void> {
    if (this.phase !== 'ready') return;
    this.phase = 'running';
    this.isDiscarded = false;
    const started = this.deps.beginMapping();
    this.started = started;
    this.timer = setInterval(() => this.checkFreeSpace(), FREE_SPACE_CHECK_INTERVAL_MS);
    try {
      await started;
    } catch (error) {
      clearInterval(this.timer);
      this.phase = 'ready';
      // The camera may be recording even though the session could not be stored.
      await this.deps.endMapping().catch(() => {});
      throw error;
    }
  }

  /** Ends the capture if a stop condition holds. */
  check(conditions: Parameters<typeof getStopReason>[0]): void {
    const reason = this.phase === 'running' && getStopReason(conditions);
    if (reason) this.end(reason);
  }

  /** Ends the capture, and calls `onEnd` or `onEmpty`. */
  async end(reason: StopScanningReason): Promise<void> {
    if (this.phase !== 'running') return;
    const identifier = await this.finish(this.deps.onEmpty);
    if (identifier && !this.isDiscarded) this.deps.onEnd(identifier, reason);
  }

  /** Ends the capture and deletes the recording. It may have ended by itself while the user was confirming. */
  async discard(): Promise<void> {
    this.isDiscarded = true;
    const identifier = await (this.phase === 'running' ? this.finish() : this.ended);
    if (identifier) await this.deps.deleteSession(identifier);
  }

  /** Ends the capture when its screen unmounts. It stays among the device's pending captures. */
  async leave(): Promise<void> {
    if (this.phase === 'running') await this.finish();
    else await this.ended;
  }

  /** Resolves to the capture's identifier if there is a recording. */
  private finish(onEmpty?: () => void): Promise<string | undefined> {
    clearInterval(this.timer);
    this.phase = 'ending';
    const ended = this.stopRecording(onEmpty);
    this.ended = ended;
    return ended;
  }

  private async stopRecording(onEmpty?: () => void): Promise<string | undefined> {
    const failure = await this.deps.endMapping().then(
      () => undefined,
      (error: unknown) => error ?? 'unknown',
    );
    try {
      const identifier = await this.started;
      if (!identifier) return undefined;
      if (failure) {
        log.error('Failed to stop the recording', failure);
        this.deps.resetSession(identifier);
      }
      if (await this.deps.hasVideo(identifier).catch(() => true)) {
        this.phase = 'over';
        return identifier;
      }
      await this.deps.deleteSession(identifier);
      this.phase = 'ready';
      onEmpty?.();
      return undefined;
    } catch {
      // It never started, and `begin` has rejected. It can be retried.
      this.phase = 'ready';
      return undefined;
    }
  }

  private async checkFreeSpace(): Promise<void> {
    try {
      this.check({ freeSpace: await this.deps.freeSpace() });
    } catch (error) {
      log.warn('Failed to check free space', error);
    }
  }
}
