import type { CaptureUploads } from '#/app/contexts/UploadManagerContext';
import { ChannelLogger } from '#/runtime/logging/log';
import { reasonToStop } from './captureLimits';
import type { StopScanningReason } from './StopScanningReasons';

const log = new ChannelLogger('Capture');

const LOOK_FOR_SPACE_EVERY_MS = 3000;

export interface ScanInputs
  extends Pick<CaptureUploads, 'beginMapping' | 'endMapping' | 'deleteSession' | 'resetSession'> {
  /** Of the device's storage, in bytes. */
  freeSpace(): Promise<number>;
  /** Takes over a capture that has ended. */
  onEnd(identifier: string, reason: StopScanningReason): void;
}

/** One capture, from the press on record until its files are complete. Whatever ends it, the recording stays. */
export class Scan {
  /** Its identifier, as soon as there is one. */
  private begun: Promise<string> | null = null;
  private ended: Promise<unknown> | null = null;
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly inputs: ScanInputs) {}

  phase: 'ready' | 'running' | 'ending' | 'over' = 'ready';

  /** Whether the device can hold a capture at all. */
  async hasSpace(): Promise<boolean> {
    return reasonToStop({ freeSpace: await this.inputs.freeSpace() }) === undefined;
  }

  /** Fails when nothing can be recorded; then it can be tried again. */
  async begin(): Promise<void> {
    if (this.phase !== 'ready') return;
    this.phase = 'running';
    const begun = this.inputs.beginMapping();
    this.begun = begun;
    this.timer = setInterval(() => this.lookForSpace(), LOOK_FOR_SPACE_EVERY_MS);
    try {
      await begun;
    } catch (error) {
      clearInterval(this.timer);
      this.phase = 'ready';
      // The camera may record although its capture could not be noted.
      await this.inputs.endMapping().catch(() => {});
      throw error;
    }
  }

  /** Ends the capture if something asks for it. */
  check(situation: Parameters<typeof reasonToStop>[0]): void {
    const reason = this.phase === 'running' && reasonToStop(situation);
    if (reason) this.end(reason);
  }

  /** Ends the capture and hands it over. */
  async end(reason: StopScanningReason): Promise<void> {
    if (this.phase !== 'running') return;
    const identifier = await this.finish();
    if (identifier) this.inputs.onEnd(identifier, reason);
  }

  /** Ends the capture and deletes the recording. */
  async discard(): Promise<void> {
    if (this.phase !== 'running') return;
    const identifier = await this.finish();
    if (identifier) await this.inputs.deleteSession(identifier);
  }

  /** When nobody looks any more: the capture waits with the others on the device. */
  async leave(): Promise<void> {
    if (this.phase === 'running') await this.finish();
    else await this.ended;
  }

  private finish(): Promise<string | undefined> {
    clearInterval(this.timer);
    this.phase = 'ending';
    const ended = this.stopRecording();
    this.ended = ended;
    return ended;
  }

  private async stopRecording(): Promise<string | undefined> {
    const failure = await this.inputs.endMapping().then(
      () => undefined,
      (error: unknown) => error ?? 'unknown',
    );
    try {
      const identifier = await this.begun;
      if (!identifier) return undefined;
      if (failure) {
        log.error('A recording did not end as it should', failure);
        this.inputs.resetSession(identifier);
      }
      this.phase = 'over';
      return identifier;
    } catch {
      // It never began, and whoever began it has been told. It may be tried again.
      this.phase = 'ready';
      return undefined;
    }
  }

  private async lookForSpace(): Promise<void> {
    try {
      this.check({ freeSpace: await this.inputs.freeSpace() });
    } catch (error) {
      log.warn('Could not look for free space', error);
    }
  }
}
