/** The name of upload events on the AR module's emitter. */
export const UPLOAD_STATE_CHANGE_STRING = 'UPLOAD_STATE_CHANGE';

/** Every upload reports a blocking phase, then the transfer, then exactly one `UPLOAD_FINISHED`. */
export interface UploadStateChangeEvent {
  type:
    | 'BLOCKING_STARTED'
    | 'BLOCKING_PROGRESS'
    | 'BLOCKING_FINISHED'
    | 'UPLOAD_STARTED'
    | 'UPLOAD_PROGRESS'
    | 'UPLOAD_FINISHED';
  /** The id given to `initiateFileUpload`. */
  sessionId: string;
  /** As a fraction of 1 or as a percentage. */
  progress?: number;
  success?: boolean;
  error?: string;
}
