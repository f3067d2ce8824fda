import type { Analytics } from '#/core/types/Analytics';
import type { SpaceCreationState } from '#/core/types/UploadSession';
import { uuid } from '#/platform/uuid';
import { zip } from '#/platform/zip';
import { GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { ChannelLogger } from '#/runtime/logging/log';
import { type CaptureSessionStore, SENSOR_STREAM, VIDEO } from './CaptureSessionStore';
import { textOf } from './textOf';
import type { UploadManager } from './UploadManager';
import type { UploadStateChangeEvent } from './UploadStateChangeEvent';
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

const metaDataOf = ({ targetAnchor }: SpaceCreationState): Record<string, string> =>
  targetAnchor ? { targetanchor: targetAnchor } : {};

/** Turns a capture into a space: the record first, then the sensor stream, then the video. */
export class UploadPipeline {
  /** Uploads that their capture has turned its back on. What is still heard of them is not about its next one. */
  private readonly givenUp = new Set<string>();

  constructor(
    private readonly store: CaptureSessionStore,
    private readonly manager: UploadManager,
    /** As they are now. */
    private readonly inputs: () => UploadInputs,
  ) {}

  /** Hears of all uploads until the answer is called. */
  listen(): () => void {
    const subscription = this.manager.onUploadStateChange(this._handleUploadStateChange);
    return () => subscription.remove();
  }

  readonly resetSession = (identifier: string): void => {
    this.giveUp(identifier);
    this.store.resetSession(identifier);
  };

  readonly initiateUpload = async (identifier: string, targetAnchor?: string): Promise<void> => {
    log.info('Initiate upload');
    const { name, poi } = this.store.getSpaceCreationState(identifier);
    const { enableSpaceCreateWithoutPOI } = this.inputs();
    if (!name || !(poi || enableSpaceCreateWithoutPOI)) {
      const missing = enableSpaceCreateWithoutPOI ? 'a name' : 'a name and poi';
      throw new Error(`Before moving to \`initateUpload\`, you must provide ${missing}!`);
    }
    this.giveUp(identifier);
    this.store.change(identifier, { state: 'PROVISIONING_SESSION' });
    try {
      await this.begin(identifier, targetAnchor);
    } catch (error) {
      this.fail(identifier, error);
    }
  };

  private async begin(identifier: string, targetAnchor?: string): Promise<void> {
    const { store, manager } = this;
    const { sessionDataDir, analytics, createSpace, retryZip, iOSMultiPartUpload } = this.inputs();
    const sessionId = uuid.random();
    log.info('Provisioning session', { identifier, uploadSessionID: sessionId });
    await store.updateSpaceCreationState(identifier, {
      sessionID: sessionId,
      targetAnchor,
      published: false,
    });
    const capture = store.getSpaceCreationState(identifier);
    log.info('Create space storage', { identifier, newSpaceCreationState: JSON.stringify(capture) });
    store.change(identifier, { state: 'CREATING_SPACE' });
    await createSpace(capture);

    store.change(identifier, { state: 'INITIATING' });
    const dataDir = sessionDataDir + identifier;
    const protoInputURI = `${dataDir}/${SENSOR_STREAM}`;
    const tempOutputURI = `${dataDir}/${ARCHIVE}`;
    log.info('Video mapping, about to zip', { dataDir, protoInputURI, tempOutputURI });
    store.change(identifier, { state: 'SENSOR_ZIP', progress: 0 });
    const start = Date.now();
    const { zipArchivePath, nAttempts } = retryZip
      ? await zipAndRetry(protoInputURI, tempOutputURI)
      : { zipArchivePath: await zip.zip(protoInputURI, tempOutputURI), nAttempts: null };
    analytics.logEvent('upload_zip_duration', { durationMs: String(Date.now() - start), nAttempts });

    const ending = capture.uploadAsDpb ? '.dpb.zip' : '.zip';
    const upload = {
      sessionId,
      filePath: zipArchivePath,
      s3Key: `video_upload/${sessionId}/sensor_capture_proto${ending}`,
      metaData: metaDataOf(capture),
      iOSMultiPartUpload,
    };
    log.info('Video mapping, about to upload', upload);
    await manager.initiateFileUpload(upload);
    analytics.logEvent('upload_instantiation_success');
    store.change(identifier, { state: 'SENSOR_UPLOAD', progress: 0 });
  }

  readonly _handleUploadStateChange = (event: UploadStateChangeEvent): void => {
    const { sessionId } = event;
    const identifier = this.store.findIdentifierForSessionID(sessionId);
    const session = this.store.getSessions().find((each) => each.identifier === identifier);
    if (!session || this.givenUp.has(sessionId)) return;
    if (session.state === 'SENSOR_UPLOAD') this.followSensors(session.identifier, event);
    else this.handleVideoEvent(session.identifier, session.state, event);
  };

  private followSensors(identifier: string, event: UploadStateChangeEvent): void {
    const { sessionId, error = '' } = event;
    const { analytics } = this.inputs();
    if (event.type === 'UPLOAD_PROGRESS') this.store.change(identifier, { progress: event.progress });
    if (event.type !== 'UPLOAD_FINISHED') return;
    if (!event.success) {
      analytics.logEvent('upload_sensor_packet_upload_failed', { error, identifier, sessionId });
      this.store.change(identifier, { state: 'FAILED', error });
      return;
    }
    analytics.logEvent('upload_begin_video_upload', { identifier, sessionId });
    this.uploadVideo(identifier, sessionId).catch((failure) => this.fail(identifier, failure));
    this.store.change(identifier, { state: 'BLOCKING_UPLOAD', progress: 0 });
    analytics.logEvent('upload_begin_video_upload_blocking_start', { identifier, sessionId });
  }

  private handleVideoEvent(identifier: string, state: string, event: UploadStateChangeEvent): void {
    const { sessionId, progress, error = '' } = event;
    const { store } = this;
    const { analytics } = this.inputs();
    switch (event.type) {
      case 'BLOCKING_PROGRESS':
        if (state === 'BLOCKING_UPLOAD') store.change(identifier, { progress });
        else GlobalLogger.addLog(['[UL]BLOCKING_PROGRESS State mismatch!']);
        break;
      case 'BLOCKING_FINISHED':
        analytics.logEvent('upload_begin_video_upload_blocking_finished', { sessionId, identifier });
        store.change(identifier, { state: 'UPLOADING', progress: 0 });
        break;
      case 'UPLOAD_STARTED':
        analytics.logEvent('upload_begin_video_upload_start', { sessionId, identifier });
        break;
      case 'UPLOAD_PROGRESS':
        if (state === 'UPLOADING') store.change(identifier, { progress });
        break;
      case 'UPLOAD_FINISHED':
        if (event.success) {
          analytics.logEvent('upload_video_upload_finished', { sessionId, identifier });
          store.delete(identifier, 'FINISHED');
        } else {
          analytics.logEvent('upload_video_upload_error', { error, sessionId, identifier });
          store.change(identifier, { state: 'FAILED', error });
        }
    }
  }

  private uploadVideo(identifier: string, sessionId: string): Promise<void> {
    const { sessionDataDir, iOSMultiPartUpload } = this.inputs();
    return this.manager.initiateFileUpload({
      sessionId,
      filePath: `${sessionDataDir}${identifier}/${VIDEO}`,
      s3Key: `video_upload/${sessionId}/${VIDEO}`,
      metaData: metaDataOf(this.store.getSpaceCreationState(identifier)),
      iOSMultiPartUpload,
    });
  }

  private giveUp(identifier: string): void {
    const { sessionID } = this.store.getSpaceCreationState(identifier);
    if (sessionID) this.givenUp.add(sessionID);
  }

  private fail(identifier: string, error: unknown): void {
    log.error('An upload could not begin', error);
    this.store.change(identifier, { state: 'FAILED', error: `Failure in initiation: ${textOf(error)}` });
  }
}
