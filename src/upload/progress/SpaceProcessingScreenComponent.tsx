import { useContext } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { useTransitions } from '../useTransitions';
import { NotificationPromptController } from './NotificationPromptController';
import { SpaceUploadProgressPresentational } from './SpaceUploadProgressPresentational';
import { STAGES_BEFORE, UploadDisplayStates } from './uploadStages';

const { PROCESSING } = UploadDisplayStates;

function SpaceProcessingScreen({ coordinates }: PropsOfScreen<'SPACE_PROCESSING'>) {
  const { goToProfile } = useContext(PlenoroNavigatorContext);
  const { backToProfile } = useTransitions();
  return (
    <NotificationPromptController>
      {(prompt) => (
        <SpaceUploadProgressPresentational
          {...prompt}
          state={PROCESSING}
          completedStates={STAGES_BEFORE[PROCESSING]}
          progress={0}
          error={null}
          coordinates={coordinates}
          close={() => goToProfile(true, backToProfile)}
        />
      )}
    </NotificationPromptController>
  );
}

/** Shows that the service is processing an uploaded capture. */
export const SpaceProcessingScreenComponent = withNavigationActions(SpaceProcessingScreen);
