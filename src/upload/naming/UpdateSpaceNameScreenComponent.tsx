import { useContext } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { messageOf } from '#/core/messageOf';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { useSpaceUpdate } from '#/data/spaces/SpaceUpdateContainer';
import { useSpaceByID } from '#/data/spaces/spaceQueries';
import { ChannelLogger } from '#/runtime/logging/log';
import { SpacePlaceholder } from '../SpacePlaceholder';
import { useTransitions } from '../useTransitions';
import { useWhenActive } from '../useWhenActive';
import { NameSpaceController } from './NameSpaceController';
import { NameSpacePresentational } from './NameSpacePresentational';

const log = new ChannelLogger('SpaceEdit');

function UpdateSpaceNameScreen({ spaceID, typedName, navigator }: PropsOfScreen<'UPDATE_SPACE_NAME'>) {
  const { goToSpaceFeed, goToUpdateSpacePOI } = useContext(PlenoroNavigatorContext);
  const analytics = useContext(AnalyticsContext);
  const { space, loading } = useSpaceByID({ spaceID });
  const { updateSpace } = useSpaceUpdate();
  const { step } = useTransitions();
  const whenActive = useWhenActive(navigator, 'UPDATE_SPACE_NAME');
  if (loading || !space) return <SpacePlaceholder loading={loading} navigator={navigator} />;

  const next = () => whenActive(() => goToUpdateSpacePOI(spaceID, true, step));
  const setName = async (name: string) => {
    if (name === space.name) return next();
    try {
      await updateSpace({ id: spaceID, name });
    } catch (failure) {
      log.warn('Failed to rename a space', messageOf(failure));
      return;
    }
    analytics.logEvent('update_space_name', { id: spaceID, name });
    next();
  };
  return (
    <NameSpaceController defaultName={space.name} {...{ typedName, navigator, setName }}>
      {(field) => (
        <NameSpacePresentational
          {...field}
          title="Edit Info"
          goToSpaceFeed={goToSpaceFeed}
          enableSkip
          onSkip={next}
        />
      )}
    </NameSpaceController>
  );
}

/** Renames a space that exists on the service. */
export const UpdateSpaceNameScreenComponent = withNavigationActions(UpdateSpaceNameScreen);
