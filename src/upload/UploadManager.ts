import { messageOf } from '#/core/messageOf';
import { awaitLoad } from '#/loading/keepLoading';
import type { ArEmitter, Subscription } from '#/platform/ar/types';
import { files } from '#/platform/files';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { UPLOAD_STATE_CHANGE_STRING, type UploadStateChangeEvent } from './UploadStateChangeEvent';
import { withWatchdog } from './withWatchdog';

const STALLED = 'The upload stalled';
const MAX_ATTEMPTS = 3;

const hasStatus = (error: unknown) => error instanceof Error && 'status' in error;

export interface FileUpload {
  /** Included in every event of this upload. */
  sessionId: string;
  filePath: string;
  s3Key: string;
  metaData: Record<string, string>;
  /** Ignored: every file is sent in one request. */
  iOSMultiPartUpload: boolean;
}

/** Uploads the files of captures to the object storage, and reports the progress as events. */
export class UploadManager {
  constructor(
    private readonly emitter: ArEmitter,
    private readonly client: Pick<HalcyraClient, 'getUploadSensorPackUrl' | 'getAuthHeader'>,
  ) {}

  /** Resolves once the transfer is scheduled, and rejects when it is not permitted. `signal` aborts it. */
  async initiateFileUpload(upload: FileUpload, signal?: AbortSignal): Promise<void> {
    const { url, headers } = await withWatchdog(STALLED, signal, () => this.authorize(upload));
    // The caller resumes before the first event.
    setTimeout(() => this.transfer(upload, url, headers, signal));
  }

  onUploadStateChange(listener: (event: UploadStateChangeEvent) => void): Subscription {
    return this.emitter.addListener(UPLOAD_STATE_CHANGE_STRING, listener);
  }

  private async authorize({ s3Key, metaData }: FileUpload) {
    const url = await this.client.getUploadSensorPackUrl(s3Key);
    const headers: Record<string, string> = { Authorization: await this.client.getAuthHeader() };
    for (const [name, value] of Object.entries(metaData)) headers[`x-amz-meta-${name}`] = value;
    return { url, headers };
  }

  private async transfer(
    { sessionId, filePath }: FileUpload,
    url: string,
    headers: Record<string, string>,
    outer?: AbortSignal,
  ): Promise<void> {
    const emit = (event: Omit<UploadStateChangeEvent, 'sessionId'>) =>
      this.emitter.emit(UPLOAD_STATE_CHANGE_STRING, { sessionId, ...event });
    // There is nothing to prepare, so the blocking phase ends at once.
    emit({ type: 'BLOCKING_STARTED' });
    emit({ type: 'BLOCKING_PROGRESS', progress: 100 });
    emit({ type: 'BLOCKING_FINISHED' });
    emit({ type: 'UPLOAD_STARTED' });
    try {
      await withWatchdog(STALLED, outer, (signal, keepAlive) => {
        let attempts = 0;
        let wasSent = false;
        const send = () => {
          let sent = 0;
          const onProgress = (progress: number) => {
            if (signal.aborted || progress <= sent) return;
            // Attempts without a connection make no progress, and do not count.
            if (!sent) attempts++;
            sent = progress;
            wasSent ||= progress === 1;
            keepAlive();
            // Consumers treat 1 as 1%, so report completion as 100.
            emit({ type: 'UPLOAD_PROGRESS', progress: progress < 1 ? progress : 100 });
          };
          return files.upload(filePath, url, headers, onProgress, signal);
        };
        // If only the response was lost, the file is stored, and a new upload would make a second space.
        const isFinal = (error: unknown) =>
          signal.aborted || !wasSent || attempts >= MAX_ATTEMPTS || hasStatus(error);
        return awaitLoad(send, isFinal);
      });
    } catch (error) {
      emit({ type: 'UPLOAD_FINISHED', success: false, error: messageOf(error) });
      return;
    }
    emit({ type: 'UPLOAD_FINISHED', success: true });
  }
}
