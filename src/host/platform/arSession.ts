import type { Transform } from '#/runtime';

export const ARSessionEventTypes = {
  /** The device has localized or relocalized in a map, or has lost its place there. */
  LOCALIZED_ANCHORS_UPDATED: 'LOCALIZED_ANCHORS_UPDATED',
} as const;

/** The pose of one coordinate system in another. */
export interface LocalizedAnchors {
  from: string;
  to: string;
  transform: Transform;
}

/** What the runtime needs of the app's AR session. */
export interface ARSessionInterface {
  createAnchor(): unknown;
  globalCoordinateSystem(): string;
  localCoordinateSystem(): string;
  /** The latest localization, for listeners that subscribe after it. */
  readonly latestAnchors?: LocalizedAnchors | undefined;
  readonly emitter: {
    on(
      event: typeof ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED,
      listener: (anchors: LocalizedAnchors) => void,
    ): unknown;
  };
}
