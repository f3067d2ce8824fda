import type { ARSession } from '#/capture/ARSession';

export const LocalizationStatus = {
  PRE_LOCALIZING: 'PRE_LOCALIZING',
  LOCALIZING: 'LOCALIZING',
  LOCALIZED: 'LOCALIZED',
} as const;
export type LocalizationStatus = keyof typeof LocalizationStatus;

/** How long the overlay shows "LOCALIZING..." before its controls are enabled again. */
export const LOCALIZING_MS = 5000;

/** A photo taken at one anchor of a map. */
export interface AnchorPreview {
  /** The anchor to track. */
  mapID: string;
  anchorID: string | null;
  url: string | null;
}

/** The part of the AR session that localization uses. */
export type TrackingSession = Pick<
  ARSession,
  'requestTrackingToAnchor' | 'rescindTrackingRequest' | 'anchorIsLocalized' | 'emitter'
> & { halcyraClient?: { before?(): Promise<void> } };
