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

/** What a capture will become. Kept as JSON under the capture's identifier until its files are uploaded. */
export interface SpaceCreationState {
  /** Of the latest upload, and then of the space; each attempt gets a new one. */
  sessionID: string | null;
  /** What the capture extends, if it extends a space. */
  targetAnchor?: string | null;
  name: string | null;
  poi: PointOfInterest | null;
  place?: CapturePlace | null;
  /** Absent where the device did not know where it was. */
  latitude?: number;
  longitude?: number;
  /** Keyframes. */
  numFrames?: number;
  published?: boolean;
  useVideoUpload?: boolean;
  /** Decides how the archive of the sensor stream is named. */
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
  /** Of the step that runs: a fraction of 1 or a percentage, as it was reported. */
  progress: number | null;
}

/** What is known of a capture whose record is gone. */
export const UNKNOWN_CAPTURE: SpaceCreationState = {
  sessionID: null,
  name: null,
  poi: null,
  latitude: 0,
  longitude: 0,
  uploadAsDpb: false,
};
