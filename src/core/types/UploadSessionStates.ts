/** The states of a capture, from recording to finished upload. */
export const UploadSessionStates = {
  IN_PROGRESS: 'IN_PROGRESS',
  NOT_UPLOADING: 'NOT_UPLOADING',
  PROVISIONING_SESSION: 'PROVISIONING_SESSION',
  CREATING_SPACE: 'CREATING_SPACE',
  INITIATING: 'INITIATING',
  SENSOR_ZIP: 'SENSOR_ZIP',
  SENSOR_UPLOAD: 'SENSOR_UPLOAD',
  /** The video is uploading, and the app must stay open. */
  BLOCKING_UPLOAD: 'BLOCKING_UPLOAD',
  UPLOADING: 'UPLOADING',
  FINISHED: 'FINISHED',
  FAILED: 'FAILED',
  DELETING: 'DELETING',
  DELETED: 'DELETED',
  DELETION_FAILED: 'DELETION_FAILED',
} as const;

export type UploadSessionState = keyof typeof UploadSessionStates;
