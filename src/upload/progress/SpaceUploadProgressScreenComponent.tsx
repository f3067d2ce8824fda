import { useContext, useEffect, useRef, useState } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { useHeldValue } from '#/ui/useHeldValue';
import { useStableCallback } from '#/ui/useStableCallback';
import { UnavailableScreen } from '../UnavailableScreen';
import { useIsActiveScreen } from '../useIsActiveScreen';
import { useTransitions } from '../useTransitions';
import { useUploadSession } from '../useUploadSession';
import { useWhenActive } from '../useWhenActive';
import { NotificationPromptController } from './NotificationPromptController';
import { SpaceUploadController } from './SpaceUploadController';
import { SpaceUploadProgressPresentational } from './SpaceUploadProgressPresentational';
import { useTimeout } from './useTimeout';

const CLOSE_AFTER_UPLOAD_MS = 3000;

function SpaceUploadProgressScreen(props: PropsOfScreen<'SPACE_UPLOAD_PROGRESS'>) {
  const { sessionIdentifier: identifier, navigator } = props;
  const { goToNameSpace, goToProfile, goToUpload } = useContext(PlenoroNavigatorContext);
  const { verboseLogs } = useContext(FlagsContext).settings;
  const analytics = useContext(AnalyticsContext);
  const { backward, backToProfile } = useTransitions();
  const isActive = useIsActiveScreen(navigator, 'SPACE_UPLOAD_PROGRESS');
  const isOkToClose = useRef(true);

  const close = () => {
    if (!isOkToClose.current || !isActive()) return;
    analytics.logEvent(ANALYTICS_EVENTS.UPLOADED_SPACE, { identifier });
    goToProfile(true, backToProfile);
  };
  const closeAfter = useTimeout(close);

  const current = useUploadSession(identifier);
  const [wasFound] = useState('session' in current);
  // Another tab has uploaded the capture.
  const isGone = wasFound && 'problem' in current;
  const whenActive = useWhenActive(navigator, 'SPACE_UPLOAD_PROGRESS');
  const leave = useStableCallback(() => whenActive(() => goToProfile(true, backToProfile)));
  useEffect(() => {
    if (isGone) leave();
  }, [isGone, leave]);

  const found = useHeldValue(current, isGone);
  if ('problem' in found) return <UnavailableScreen message={found.problem} navigator={navigator} />;
  return (
    <SpaceUploadController
      uploadState={found.session}
      onUploadComplete={() => closeAfter(CLOSE_AFTER_UPLOAD_MS)}
      verboseLogs={verboseLogs}
      analytics={analytics}
    >
      {(progress) => (
        <NotificationPromptController>
          {(prompt) => (
            <SpaceUploadProgressPresentational
              {...progress}
              {...prompt}
              coordinates={found.session.spaceCreationState}
              close={close}
              closeOnHide
              goToSpaceUpload={() => goToUpload(identifier, true, backward)}
              editDetails={
                found.session.refusal === undefined
                  ? undefined
                  : () => goToNameSpace(identifier, undefined, true, backward)
              }
              setIsOkToClose={(isOk) => {
                isOkToClose.current = isOk;
              }}
            />
          )}
        </NotificationPromptController>
      )}
    </SpaceUploadController>
  );
}

/** Shows the progress of one upload, and goes to the profile when it ends. */
export const SpaceUploadProgressScreenComponent = withNavigationActions(SpaceUploadProgressScreen);
