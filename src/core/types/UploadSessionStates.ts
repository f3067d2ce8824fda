/** Where a capture stands on its way from the camera to a space. */
export const UploadSessionStates = {
  IN_PROGRESS: 'IN_PROGRESS',
  NOT_UPLOADING: 'NOT_UPLOADING',
  PROVISIONING_SESSION: 'PROVISIONING_SESSION',
  CREATING_SPACE: 'CREATING_SPACE',
  INITIATING: 'INITIATING',
  SENSOR_ZIP: 'SENSOR_ZIP',
  SENSOR_UPLOAD: 'SENSOR_UPLOAD',
  /** The video is on its way, in the phase that needs the app open. */
  BLOCKING_UPLOAD: 'BLOCKING_UPLOAD',
  UPLOADING: 'UPLOADING',
  FINISHED: 'FINISHED',
  FAILED: 'FAILED',
  DELETING: 'DELETING',
  DELETED: 'DELETED',
  DELETION_FAILED: 'DELETION_FAILED',
} as const;

export type UploadSessionState = keyof typeof UploadSessionStates;
