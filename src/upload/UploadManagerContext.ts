import { createContext } from 'react';
import type { CaptureSessionStore } from './CaptureSessionStore';
import type { UploadPipeline } from './UploadPipeline';
import type { SpaceCreationState, UploadSession } from './UploadSession';

type Operation =
  | 'beginMapping'
  | 'endMapping'
  | 'updateSpaceCreationState'
  | 'getSpaceCreationState'
  | 'deleteSession'
  | 'findIdentifierForSessionID';

/** The captures on this device, and what can be done with them. */
export interface CaptureUploads
  extends Pick<CaptureSessionStore, Operation>,
    Pick<UploadPipeline, 'initiateUpload' | 'resetSession'> {
  /** All of this run, also those that are finished or deleted by now: look at their state. */
  sessions: readonly UploadSession[];
}

const EMPTY: SpaceCreationState = {
  sessionID: null,
  targetAnchor: null,
  name: null,
  poi: null,
  place: null,
  latitude: 0,
  longitude: 0,
  numFrames: 0,
  published: false,
  useVideoUpload: false,
  uploadAsDpb: false,
  videoSize: 0,
  protoSize: 0,
};

const nothing = async () => {};

export const UploadManagerContext = createContext<CaptureUploads>({
  sessions: [],
  beginMapping: async () => '',
  endMapping: nothing,
  updateSpaceCreationState: nothing,
  getSpaceCreationState: () => EMPTY,
  initiateUpload: nothing,
  deleteSession: nothing,
  resetSession: () => {},
  findIdentifierForSessionID: () => null,
});
