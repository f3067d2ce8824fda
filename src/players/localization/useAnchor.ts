import { useEffect, useState } from 'react';
import { ARSessionEventTypes } from '#/host/platform/arSession';
import { ChannelLogger } from '#/runtime/logging/log';
import type { TrackingSession } from './localizationTypes';

const log = new ChannelLogger('Localization');

/** Calls the listener now, and whenever the session's anchors change. Returns an unsubscribe function. */
export function subscribeToAnchor(
  session: TrackingSession,
  anchor: string,
  listener: (isLocalized: boolean) => void,
) {
  const report = () => listener(session.anchorIsLocalized(anchor));
  report();
  session.emitter.on(ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED, report);
  return () => session.emitter.off(ARSessionEventTypes.LOCALIZED_ANCHORS_UPDATED, report);
}

/** Returns whether the anchor is localized. @public */
export function useSetIsLocalizedListener(session: TrackingSession | null, anchor: string): boolean {
  const [isLocalized, setLocalized] = useState(false);
  useEffect(
    () => (session ? subscribeToAnchor(session, anchor, setLocalized) : undefined),
    [session, anchor],
  );
  return isLocalized;
}

/** If that fails, tracking may still work with the previous token. */
export async function renewToken({ halcyraClient }: TrackingSession): Promise<void> {
  await halcyraClient?.before?.().catch((error) => log.warn('Could not renew the token', error));
}

async function requestTracking(session: TrackingSession, anchor: string, anchorID: string) {
  await renewToken(session);
  let handle: number | undefined;
  // The session delivers the handle before the call returns.
  session.requestTrackingToAnchor(
    anchor,
    { useFaiss: true },
    (newHandle) => {
      handle = newHandle;
    },
    anchorID,
  );
  return handle;
}

/** Tracks the anchor from one of its previews while the caller is mounted. Returns whether it is localized. */
export function useAnchor(
  session: TrackingSession | null,
  anchor: string,
  anchorID?: string | null,
): boolean {
  useEffect(() => {
    if (!session || !anchor || !anchorID) return;
    const request = requestTracking(session, anchor, anchorID).catch((error) => {
      log.warn('Could not request tracking', error);
      return undefined;
    });
    return () => {
      request.then((handle) => handle !== undefined && session.rescindTrackingRequest(handle));
    };
  }, [session, anchor, anchorID]);
  return useSetIsLocalizedListener(session, anchor);
}
