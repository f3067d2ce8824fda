import type { ArEmitter, Subscription } from '#/platform/ar/types';
import { files } from '#/platform/files';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { textOf } from './textOf';
import { UPLOAD_STATE_CHANGE_STRING, type UploadStateChangeEvent } from './UploadStateChangeEvent';

export interface FileUpload {
  /** Comes back with every event of this upload. */
  sessionId: string;
  filePath: string;
  s3Key: string;
  metaData: Record<string, string>;
  /** A wish of the phone's system. The files go up whole all the same. */
  iOSMultiPartUpload: boolean;
}

/** Sends the files of captures to the object storage, and tells by events how it goes. */
export class UploadManager {
  constructor(
    private readonly emitter: ArEmitter,
    private readonly client: Pick<HalcyraClient, 'getUploadSensorPackUrl' | 'getAuthHeader'>,
  ) {}

  /** Ends once the upload is on its way; fails when it may not begin. */
  async initiateFileUpload({ sessionId, filePath, s3Key, metaData }: FileUpload): Promise<void> {
    const url = await this.client.getUploadSensorPackUrl(s3Key);
    const headers: Record<string, string> = { Authorization: await this.client.getAuthHeader() };
    for (const [name, value] of Object.entries(metaData)) headers[`x-amz-meta-${name}`] = value;
    // Whoever waits for the start hears of it before the first event.
    setTimeout(() => this.send(sessionId, filePath, url, headers));
  }

  onUploadStateChange(listener: (event: UploadStateChangeEvent) => void): Subscription {
    return this.emitter.addListener(UPLOAD_STATE_CHANGE_STRING, listener);
  }

  private async send(
    sessionId: string,
    filePath: string,
    url: string,
    headers: Record<string, string>,
  ): Promise<void> {
    const tell = (event: Omit<UploadStateChangeEvent, 'sessionId'>) =>
      this.emitter.emit(UPLOAD_STATE_CHANGE_STRING, { sessionId, ...event });
    // Nothing has to be made ready here, so the phase that needs the app open is over at once.
    tell({ type: 'BLOCKING_STARTED' });
    tell({ type: 'BLOCKING_PROGRESS', progress: 1 });
    tell({ type: 'BLOCKING_FINISHED' });
    tell({ type: 'UPLOAD_STARTED' });
    try {
      await files.upload(filePath, url, headers, (progress) => tell({ type: 'UPLOAD_PROGRESS', progress }));
      tell({ type: 'UPLOAD_FINISHED', success: true });
    } catch (error) {
      tell({ type: 'UPLOAD_FINISHED', success: false, error: textOf(error) });
    }
  }
}
