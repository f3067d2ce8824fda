import { useContext, useEffect, useReducer, useRef, useState } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { ARContext } from '#/app/contexts/ARContext';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { alerts } from '#/platform/alerts';
import type { ArConfiguration } from '#/platform/ar/types';
import { files } from '#/platform/files';
import { haptics } from '#/platform/haptics';
import { useLatest } from '#/platform/hooks/useLatest';
import { ChannelLogger } from '#/runtime/logging/log';
import { Animations } from '#/ui/appKit/Animations';
import { captureHints } from './captureHints';
import { Scan } from './Scan';
import type { StopScanningReason } from './StopScanningReasons';

const log = new ChannelLogger('Capture');
const { Configs } = Animations;

const CONFIGURATION: ArConfiguration = {
  tracking: 'ARWorldTrackingConfiguration',
  detection: { detectPlanes: true, detectImages: [] },
  transition: { resetTracking: true, removeExistingAnchors: true },
  // A capture renders no lit objects.
  disableEnvironmentLighting: true,
};

const logHintError = (error: unknown) => log.warn('Failed to save the capture hints', error);

/** Owns a screen's capture, and the camera while the screen is mounted. */
export function useScan() {
  const ar = useContext(ARContext);
  const uploads = useContext(UploadManagerContext);
  const { goToNameSpace } = useContext(PlenoroNavigatorContext);
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const latest = useLatest({ ar, uploads, goToNameSpace, enableAnimatedScreens });
  const isMounted = useRef(true);
  /** Another screen has the camera. */
  const [isCameraBusy, setCameraBusy] = useState(false);
  const [, rerender] = useReducer((count: number) => count + 1, 0);

  const [scan] = useState(
    () =>
      new Scan({
        beginMapping: () => latest.current.uploads.beginMapping(),
        endMapping: () => latest.current.uploads.endMapping(),
        hasVideo: (identifier) => latest.current.uploads.hasVideo(identifier),
        deleteSession: (identifier) => latest.current.uploads.deleteSession(identifier),
        resetSession: (identifier) => latest.current.uploads.resetSession(identifier),
        freeSpace: files.freeSpace,
        onEnd(identifier: string, reason: StopScanningReason) {
          // The screen was replaced. The capture stays among the pending ones.
          if (!isMounted.current) return;
          haptics.impact('heavy');
          captureHints.markCompleted().catch(logHintError);
          if (reason === 'NORMAL') captureHints.markExtraScanning().catch(logHintError);
          const { None, OldScreenSlideRight } = Configs;
          const config = latest.current.enableAnimatedScreens ? None : OldScreenSlideRight;
          latest.current.goToNameSpace(identifier, reason, true, config);
        },
        onEmpty() {
          if (!isMounted.current) return;
          rerender();
          alerts.show(
            'Nothing was recorded',
            'No video could be stored. If your device is almost full, free some storage first.',
          );
        },
      }),
  );

  useEffect(() => {
    try {
      latest.current.ar.startAR(CONFIGURATION);
    } catch {
      setCameraBusy(true);
      return;
    }
    isMounted.current = true;
    return () => {
      isMounted.current = false;
      // The recording needs the camera until its files are complete. No other AR screen opens until it is off.
      scan
        .leave()
        .catch((error) => log.error('Failed to end the capture', error))
        .then(() => latest.current.ar.stopAR());
    };
  }, [scan]);

  return {
    scan,
    isCameraBusy,
    restartCamera() {
      ar.stopAR();
      ar.startAR(CONFIGURATION);
    },
  };
}
