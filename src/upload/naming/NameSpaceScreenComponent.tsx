import { useContext } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { UploadActionsContext } from '#/app/contexts/UploadManagerContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { ChannelLogger } from '#/runtime/logging/log';
import { useTransitions } from '../useTransitions';
import { useWhenActive } from '../useWhenActive';
import { NameSpaceController } from './NameSpaceController';
import { NameSpacePresentational } from './NameSpacePresentational';
import { useCapture } from './useCapture';

const log = new ChannelLogger('Upload');

function NameSpaceScreen(props: PropsOfScreen<'NAME_SPACE'>) {
  const { sessionID, stopScanningReason, typedName, navigator } = props;
  const { updateSpaceCreationState } = useContext(UploadActionsContext);
  const { goToSelectPOI, goToSpaceFeed } = useContext(PlenoroNavigatorContext);
  const { capture, isOffline } = useCapture(sessionID);
  const { step } = useTransitions();
  const whenActive = useWhenActive(navigator, 'NAME_SPACE');

  const setName = (name: string) => {
    // Another tab may have changed a name that is untouched here.
    if (name !== capture?.name) {
      updateSpaceCreationState(sessionID, { name }).catch((error) =>
        log.error('Failed to store a name', error),
      );
    }
    whenActive(() =>
      isOffline ? goToSpaceFeed() : goToSelectPOI(sessionID, stopScanningReason, true, step),
    );
  };
  return (
    <NameSpaceController defaultName={capture?.name} {...{ typedName, navigator, setName }}>
      {(field) => (
        <NameSpacePresentational
          {...field}
          title="Create"
          stopScanningReason={stopScanningReason}
          goToSpaceFeed={goToSpaceFeed}
        />
      )}
    </NameSpaceController>
  );
}

/** The first step after recording: names the capture. */
export const NameSpaceScreenComponent = withNavigationActions(NameSpaceScreen);
