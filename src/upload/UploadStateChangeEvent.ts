/** The name under which the AR module's emitter tells how the upload of a file goes on. */
export const UPLOAD_STATE_CHANGE_STRING = 'UPLOAD_STATE_CHANGE';

/** Small files go up in one blocking phase; videos go on in a second one. */
export interface UploadStateChangeEvent {
  type:
    | 'BLOCKING_STARTED'
    | 'BLOCKING_PROGRESS'
    | 'BLOCKING_FINISHED'
    | 'UPLOAD_STARTED'
    | 'UPLOAD_PROGRESS'
    | 'UPLOAD_FINISHED';
  /** Of the upload that was started. */
  sessionId: string;
  /** As a fraction of 1 or as a percentage. */
  progress?: number;
  success?: boolean;
  error?: string;
}
