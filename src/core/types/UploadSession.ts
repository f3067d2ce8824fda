import type { UploadSessionState } from './UploadSessionStates';

export interface PointOfInterest {
  id: string;
  name: string;
  latitude: number;
  longitude: number;
  city: string;
  state: string;
}

export interface CapturePlace {
  id: string;
  name: string;
  latitude: number;
  longitude: number;
  address: string;
}

/**
 * The data from which a capture's space is created. Stored as JSON under its identifier until the upload completes.
 */
export interface SpaceCreationState {
  /** The user who made the capture. Without it, as in earlier versions, the capture is shown to every user. */
  userID?: string;
  /** In milliseconds since 1970. Absent in earlier versions. */
  createdAt?: number;
  /** The id of the latest upload, and then of the space's session. Each attempt gets a new one. */
  sessionID: string | null;
  /** The anchor of the space that the capture extends, if any. */
  targetAnchor?: string | null;
  name: string | null;
  poi: PointOfInterest | null;
  place?: CapturePlace | null;
  /** Absent if the location was unknown. */
  latitude?: number;
  longitude?: number;
  /** Keyframes. */
  numFrames?: number;
  published?: boolean;
  useVideoUpload?: boolean;
  /** Selects the file name of the sensor archive. */
  uploadAsDpb: boolean;
  /** In bytes; 0 when unknown. */
  videoSize?: number;
  protoSize?: number;
}

/** A capture that is still on this device. */
export interface UploadSession {
  /** Also the name of its folder and of its record. */
  identifier: string;
  state: UploadSessionState;
  spaceCreationState: SpaceCreationState;
  /** Why the last attempt failed. */
  error: string | null;
  /** Why the service does not accept the capture's name or place, for the user. A retry cannot succeed. */
  refusal?: string;
  /** The progress of the current step: a fraction or a percentage, as reported. */
  progress: number | null;
}

/** The fallback for a capture whose record is missing. */
export const UNKNOWN_CAPTURE: SpaceCreationState = {
  sessionID: null,
  name: null,
  poi: null,
  latitude: 0,
  longitude: 0,
  uploadAsDpb: false,
};
