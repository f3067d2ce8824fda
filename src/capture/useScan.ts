import { useContext, useEffect, useRef, useState } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { ARContext } from '#/app/contexts/ARContext';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { ArConfiguration } from '#/platform/ar/types';
import { files } from '#/platform/files';
import { haptics } from '#/platform/haptics';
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

const noteFailure = (error: unknown) => log.warn('Could not note what somebody knows about capturing', error);

/** Owns a screen's capture, and the camera while the screen is mounted. */
export function useScan() {
  const ar = useContext(ARContext);
  const uploads = useContext(UploadManagerContext);
  const { goToNameSpace } = useContext(PlenoroNavigatorContext);
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const latest = useRef({ ar, uploads, goToNameSpace, enableAnimatedScreens });
  latest.current = { ar, uploads, goToNameSpace, enableAnimatedScreens };
  const isShown = useRef(true);
  /** Another screen has the camera. */
  const [isRefused, setRefused] = useState(false);

  const [scan] = useState(
    () =>
      new Scan({
        beginMapping: () => latest.current.uploads.beginMapping(),
        endMapping: () => latest.current.uploads.endMapping(),
        deleteSession: (identifier) => latest.current.uploads.deleteSession(identifier),
        resetSession: (identifier) => latest.current.uploads.resetSession(identifier),
        freeSpace: files.freeSpace,
        onEnd(identifier: string, reason: StopScanningReason) {
          // The screen was replaced. The capture stays among the pending ones.
          if (!isShown.current) return;
          haptics.impact('heavy');
          captureHints.completed().catch(noteFailure);
          if (reason === 'NORMAL') captureHints.wentOn().catch(noteFailure);
          const { None, OldScreenSlideRight } = Configs;
          const config = latest.current.enableAnimatedScreens ? None : OldScreenSlideRight;
          latest.current.goToNameSpace(identifier, reason, true, config);
        },
      }),
  );

  useEffect(() => {
    try {
      latest.current.ar.startAR(CONFIGURATION);
    } catch {
      setRefused(true);
      return;
    }
    isShown.current = true;
    return () => {
      isShown.current = false;
      // The recording needs the camera until its files are complete. No other AR screen opens until it is off.
      scan
        .leave()
        .catch((error) => log.error('A capture did not end as it should', error))
        .then(() => latest.current.ar.stopAR());
    };
  }, [scan]);

  return {
    scan,
    isRefused,
    restartCamera() {
      ar.stopAR();
      ar.startAR(CONFIGURATION);
    },
  };
}
