import { messageOf } from '#/core/messageOf';
import { logEventSafely } from '#/core/telemetry/logEventSafely';
import type { Analytics } from '#/core/types/Analytics';
import type { SpaceCreationState, UploadSession } from '#/core/types/UploadSession';
import { locks } from '#/platform/locks';
import { transcoder } from '#/platform/transcoder';
import { uuid } from '#/platform/uuid';
import { zip } from '#/platform/zip';
import { GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { ChannelLogger } from '#/runtime/logging/log';
import { type CaptureSessionStore, SENSOR_STREAM, VIDEO } from './CaptureSessionStore';
import { SpaceRefusal } from './requireSpace';
import type { FileUpload, UploadManager } from './UploadManager';
import type { UploadStateChangeEvent } from './UploadStateChangeEvent';
import { withWatchdog } from './withWatchdog';
import { zipAndRetry } from './zipAndRetry';

const log = new ChannelLogger('Upload');

const ARCHIVE = 'proto.zip';

export interface UploadInputs {
  /** Ends in "/". */
  sessionDataDir: string;
  analytics: Pick<Analytics, 'logEvent'>;
  createSpace(capture: SpaceCreationState): Promise<unknown>;
  enableSpaceCreateWithoutPOI: boolean;
  retryZip: boolean;
  iOSMultiPartUpload: boolean;
}

/** One attempt to upload a capture. A capture has at most one at a time. */
interface Attempt {
  readonly identifier: string;
  readonly sessionId: string;
  readonly targetAnchor?: string;
  /** Aborted when the attempt ends, for whatever reason. */
  readonly controller: AbortController;
  /** The file in transfer. Both files report under the same `sessionId`. */
  transfer?: 'sensors' | 'video';
}

/** Turns a capture into a space: creates the draft, then uploads the sensor stream and the video. */
export class UploadPipeline {
  /** The running attempts, by capture identifier. */
  private readonly attempts = new Map<string, Attempt>();

  constructor(
    private readonly store: CaptureSessionStore,
    private readonly manager: UploadManager,
    private readonly getInputs: () => UploadInputs,
  ) {}

  /** Subscribes to upload events. The returned function unsubscribes and aborts the running attempts. */
  subscribe(): () => void {
    const subscription = this.manager.onUploadStateChange(this._handleUploadStateChange);
    return () => {
      subscription.remove();
      for (const identifier of this.attempts.keys()) this.endAttempt(identifier);
    };
  }

  readonly resetSession = (identifier: string): void => {
    this.endAttempt(identifier);
    this.store.resetSession(identifier);
  };

  readonly deleteSession = (identifier: string): Promise<void> => {
    this.endAttempt(identifier);
    return this.store.deleteSession(identifier);
  };

  readonly initiateUpload = async (identifier: string, targetAnchor?: string): Promise<void> => {
    log.info('Initiate upload');
    const { name, poi } = this.store.getSpaceCreationState(identifier);
    const { enableSpaceCreateWithoutPOI } = this.getInputs();
    if (!name || !(poi || enableSpaceCreateWithoutPOI)) {
      const missing = enableSpaceCreateWithoutPOI ? 'a name' : 'a name and poi';
      throw new Error(`Before moving to \`initateUpload\`, you must provide ${missing}!`);
    }
    this.endAttempt(identifier);
    const attempt = { identifier, sessionId: uuid.random(), targetAnchor, controller: new AbortController() };
    this.attempts.set(identifier, attempt);
    await this.start(attempt).catch((error) => this.failToStart(attempt, error));
  };

  readonly _handleUploadStateChange = (event: UploadStateChangeEvent): void => {
    const attempt = [...this.attempts.values()].find(({ sessionId }) => sessionId === event.sessionId);
    if (attempt?.transfer === 'sensors') this.handleSensorEvent(attempt, event);
    else if (attempt) this.handleVideoEvent(attempt, event);
  };

  private async start(attempt: Attempt): Promise<void> {
    const { identifier, sessionId, targetAnchor } = attempt;
    const { signal } = attempt.controller;
    const { sessionDataDir, createSpace, retryZip } = this.getInputs();
    this.update(attempt, { state: 'PROVISIONING_SESSION', error: null });
    // Held until the attempt ends: the capture may still be recorded, or uploaded by another tab.
    const release = await locks.acquire(identifier);
    if (signal.aborted) return release();
    signal.addEventListener('abort', release);
    const isStored = await this.store.hasVideo(identifier);
    if (signal.aborted) return;
    if (!isStored) {
      this.endAttempt(identifier);
      this.store.forget(identifier);
      return;
    }
    log.info('Provisioning session', { identifier, uploadSessionID: sessionId });
    const fields = { sessionID: sessionId, targetAnchor, published: false };
    await this.store.updateSpaceCreationState(identifier, fields);
    if (signal.aborted) return;

    const capture = this.store.getSpaceCreationState(identifier);
    log.info('Create space storage', { identifier, newSpaceCreationState: JSON.stringify(capture) });
    this.update(attempt, { state: 'CREATING_SPACE' });
    await withWatchdog('Creating the space timed out', signal, () => createSpace(capture));
    if (signal.aborted) return;

    this.update(attempt, { state: 'INITIATING' });
    const dataDir = sessionDataDir + identifier;
    const protoInputURI = `${dataDir}/${SENSOR_STREAM}`;
    const tempOutputURI = `${dataDir}/${ARCHIVE}`;
    log.info('Video mapping, about to zip', { dataDir, protoInputURI, tempOutputURI });
    this.update(attempt, { state: 'SENSOR_ZIP', progress: 0 });
    const startTime = Date.now();
    const { zipArchivePath, nAttempts } = retryZip
      ? await zipAndRetry(protoInputURI, tempOutputURI, signal)
      : { zipArchivePath: await zip.zip(protoInputURI, tempOutputURI, signal), nAttempts: null };
    if (signal.aborted) return;
    this.logEvent('upload_zip_duration', { durationMs: String(Date.now() - startTime), nAttempts });

    const extension = capture.uploadAsDpb ? '.dpb.zip' : '.zip';
    const upload = this.fileUpload(attempt, zipArchivePath, `sensor_capture_proto${extension}`);
    log.info('Video mapping, about to upload', upload);
    await this.manager.initiateFileUpload(upload, signal);
    if (signal.aborted) return;
    attempt.transfer = 'sensors';
    this.logEvent('upload_instantiation_success');
    this.update(attempt, { state: 'SENSOR_UPLOAD', progress: 0 });
  }

  private handleSensorEvent(attempt: Attempt, event: UploadStateChangeEvent): void {
    const { identifier, sessionId } = attempt;
    const { error = 'The upload failed' } = event;
    if (event.type === 'UPLOAD_PROGRESS') this.update(attempt, { progress: event.progress });
    if (event.type !== 'UPLOAD_FINISHED') return;
    if (!event.success) {
      this.logEvent('upload_sensor_packet_upload_failed', { error, identifier, sessionId });
      this.fail(attempt, error);
      return;
    }
    attempt.transfer = undefined;
    this.logEvent('upload_begin_video_upload', { identifier, sessionId });
    this.uploadVideo(attempt).catch((failure) => this.failToStart(attempt, failure));
    this.update(attempt, { state: 'BLOCKING_UPLOAD', progress: 0 });
    this.logEvent('upload_begin_video_upload_blocking_start', { identifier, sessionId });
  }

  private handleVideoEvent(attempt: Attempt, event: UploadStateChangeEvent): void {
    const { identifier, sessionId } = attempt;
    const { progress, error = 'The upload failed' } = event;
    const { state } = this.store.getSession(identifier);
    if (event.type === 'BLOCKING_PROGRESS') {
      if (state === 'BLOCKING_UPLOAD') this.update(attempt, { progress });
      else GlobalLogger.addLog(['[UL]BLOCKING_PROGRESS State mismatch!']);
    }
    if (attempt.transfer !== 'video') return;
    switch (event.type) {
      case 'BLOCKING_FINISHED':
        this.logEvent('upload_begin_video_upload_blocking_finished', { sessionId, identifier });
        this.update(attempt, { state: 'UPLOADING', progress: 0 });
        break;
      case 'UPLOAD_STARTED':
        this.logEvent('upload_begin_video_upload_start', { sessionId, identifier });
        break;
      case 'UPLOAD_PROGRESS':
        if (state === 'UPLOADING') this.update(attempt, { progress });
        break;
      case 'UPLOAD_FINISHED':
        if (event.success) {
          this.logEvent('upload_video_upload_finished', { sessionId, identifier });
          attempt.transfer = undefined;
          this.store.delete(identifier, 'FINISHED').finally(() => this.endAttempt(identifier));
        } else {
          this.logEvent('upload_video_upload_error', { error, sessionId, identifier });
          this.fail(attempt, error);
        }
    }
  }

  private async uploadVideo(attempt: Attempt): Promise<void> {
    const filePath = `${this.getInputs().sessionDataDir}${attempt.identifier}/${VIDEO}`;
    const { signal } = attempt.controller;
    await withWatchdog('Converting the video timed out', signal, (step, keepAlive) => {
      const onProgress = (progress: number) => {
        keepAlive();
        this.update(attempt, { progress });
      };
      return transcoder.makePlayable(filePath, onProgress, step);
    });
    await this.manager.initiateFileUpload(this.fileUpload(attempt, filePath, VIDEO), signal);
    attempt.transfer = 'video';
  }

  private fileUpload({ sessionId, targetAnchor }: Attempt, filePath: string, name: string): FileUpload {
    return {
      sessionId,
      filePath,
      s3Key: `video_upload/${sessionId}/${name}`,
      metaData: targetAnchor ? { targetanchor: targetAnchor } : {},
      iOSMultiPartUpload: this.getInputs().iOSMultiPartUpload,
    };
  }

  private update({ identifier, controller }: Attempt, fields: Partial<UploadSession>): void {
    if (!controller.signal.aborted) this.store.change(identifier, fields);
  }

  private failToStart(attempt: Attempt, error: unknown): void {
    if (attempt.controller.signal.aborted) return;
    log.error('Failed to start an upload', error);
    const refusal = error instanceof SpaceRefusal ? error.message : undefined;
    this.fail(attempt, `Failure in initiation: ${messageOf(error)}`, refusal);
  }

  private fail({ identifier }: Attempt, error: string, refusal?: string): void {
    this.endAttempt(identifier);
    this.store.change(identifier, { state: 'FAILED', error, refusal });
  }

  private endAttempt(identifier: string): void {
    const attempt = this.attempts.get(identifier);
    this.attempts.delete(identifier);
    attempt?.controller.abort();
  }

  private logEvent(...event: Parameters<Analytics['logEvent']>): void {
    logEventSafely(this.getInputs().analytics, ...event);
  }
}
