import { createContext } from 'react';
import type { ArConfiguration } from '#/platform/ar/types';

/** The tracking quality, or the reason why AR ended. */
export interface ARSessionState {
  state: string;
  reason: string;
}

export interface MappingState {
  /** The highest packet number written so far. */
  progress: number;
  nativeHandle: string | number;
  /** The recording cannot continue. */
  hasFailed?: boolean;
}

/** The app's one AR camera, for capture and AR play. */
export interface CaptureAR {
  startAR(configuration?: ArConfiguration): void;
  stopAR(): void;
  beginVideoMapping(videoPath: string, sensorPath: string, hd?: boolean): Promise<void>;
  endVideoMapping(): Promise<void>;
  /** Null while AR is off. */
  sessionState: ARSessionState | null;
  /** Null while nothing is recorded. */
  mappingState: MappingState | null;
}

function throwUnavailable(): never {
  throw new Error('AR is only available to signed-in users');
}

export const ARContext = createContext<CaptureAR>({
  startAR: throwUnavailable,
  stopAR: throwUnavailable,
  beginVideoMapping: async () => throwUnavailable(),
  endVideoMapping: async () => throwUnavailable(),
  sessionState: null,
  mappingState: null,
});
