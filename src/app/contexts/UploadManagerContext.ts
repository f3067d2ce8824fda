import { createContext } from 'react';
import type { SpaceCreationState, UploadSession } from '#/core/types/UploadSession';

/** The captures on this device, and the operations on them. */
export interface CaptureUploads {
  /** Every session of this run, including finished and deleted ones: check `state`. */
  sessions: readonly UploadSession[];
  /** Starts recording a capture. Resolves to its identifier. */
  beginMapping(): Promise<string>;
  endMapping(): Promise<void>;
  hasVideo(identifier: string): Promise<boolean>;
  updateSpaceCreationState(identifier: string, fields: Partial<SpaceCreationState>): Promise<void>;
  getSpaceCreationState(identifier: string): SpaceCreationState;
  initiateUpload(identifier: string, targetAnchor?: string): Promise<void>;
  deleteSession(identifier: string): Promise<void>;
  /** Deletes every capture that the signed-in user made on this device. */
  deleteOwnSessions(): Promise<void>;
  resetSession(identifier: string): void;
  findIdentifierForSessionID(sessionID: string | null | undefined): string | null;
}

export type UploadActions = Omit<CaptureUploads, 'sessions'>;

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

const noop = async () => {};

const NOOP_ACTIONS: UploadActions = {
  beginMapping: async () => '',
  endMapping: noop,
  hasVideo: async () => false,
  updateSpaceCreationState: noop,
  getSpaceCreationState: () => EMPTY,
  initiateUpload: noop,
  deleteSession: noop,
  deleteOwnSessions: noop,
  resetSession: () => {},
  findIdentifierForSessionID: () => null,
};

export const UploadManagerContext = createContext<CaptureUploads>({ sessions: [], ...NOOP_ACTIONS });

/** The operations alone. Unlike `UploadManagerContext`, it does not change with every progress event. */
export const UploadActionsContext = createContext(NOOP_ACTIONS);
