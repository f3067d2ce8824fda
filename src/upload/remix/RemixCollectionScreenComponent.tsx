import { useContext, useMemo } from 'react';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { SpaceMinByID } from '#/data/documents/spaces';
import { isUsersSpacePersonal } from '#/data/spaces/spaceHelpers';
import { remixList } from '#/data/spaces/spaceLists';
import { SpaceRemixContainer, withEmptyCounts } from '#/data/spaces/spaceMutations';
import { useSpaceByID, useSpaces } from '#/data/spaces/spaceQueries';
import { uuid } from '#/platform/uuid';
import { useStableCallback } from '#/ui/useStableCallback';
import { editorScreenOf } from '../edit/editorScreenOf';
import { useIsActiveScreen } from '../useIsActiveScreen';
import { useTransitions } from '../useTransitions';
import { RemixCollectionPresentational } from './RemixCollectionPresentational';
import { type RemixSpace, remixSpaceWithName } from './remixSpaceWithName';

const OVERLAYS_CLOSED = { commentsOpen: false, shareOpen: false, mapExpanded: false };

type ScreenProps = PropsOfScreen<'REMIX_COLLECTION'>;

interface Props extends ScreenProps {
  remixSpace: RemixSpace;
  remixSpaceLoading: boolean;
  remixSpaceError: string | undefined;
}

function RemixCollectionContainer({ remixParentID, navigator, remixSpace, ...request }: Props) {
  const user = useContext(LoggedInContext);
  const analytics = useContext(AnalyticsContext);
  const { forward } = useTransitions();
  const isActive = useIsActiveScreen(navigator, 'REMIX_COLLECTION');
  const { space, ...stored } = useSpaceByID({ spaceID: remixParentID, query: SpaceMinByID });
  const hasParentFailed = stored.hasNoResponse && !space;
  const parent = space && !space.deletedAt && !isUsersSpacePersonal(space, user) ? space : null;
  const variables = useMemo(() => (remixParentID ? remixList(remixParentID) : null), [remixParentID]);
  const list = useSpaces({ variables, fetchPolicy: 'cache-and-network' });

  function retry() {
    if (hasParentFailed) stored.refetch();
    if (list.error) list.refetch();
  }

  const selectSpace = useStableCallback((selectedSpaceID: string) => {
    analytics.logEvent(ANALYTICS_EVENTS.REMIX_GO_TO_FEED, { remixParentID, space: selectedSpaceID });
    navigator.pushScreen(
      { name: 'REMIX_SPACE_FEED', remixParentID, selectedSpaceID, ...OVERLAYS_CLOSED },
      forward,
    );
  });

  function goToCreator() {
    if (!parent) return;
    navigator.pushScreen({ name: 'PROFILE', userID: parent.creator.id, skipUpdate: false }, forward);
    analytics.logEvent(ANALYTICS_EVENTS.REMIX_GO_TO_CREATOR, { username: parent.creator.username });
  }

  function goToParentSpace() {
    if (!parent) return;
    navigator.pushScreen(
      { name: 'SINGLETON_SPACE_FEED', selectedSpaceID: parent.id, ...OVERLAYS_CLOSED },
      forward,
    );
    analytics.logEvent(ANALYTICS_EVENTS.REMIX_GO_TO_PARENT_SPACE, { space: parent.id });
  }

  async function createRemix() {
    if (request.remixSpaceLoading || !isActive()) return;
    const remix = await remixSpaceWithName(parent, remixSpace, user);
    if (!remix || !isActive()) return;
    navigator.pushScreen(editorScreenOf(withEmptyCounts(remix), true), forward);
    analytics.logEvent(ANALYTICS_EVENTS.REMIX_CREATE, { space: remix.id, remixParentID });
  }

  return (
    <RemixCollectionPresentational
      {...request}
      parentSpace={parent}
      parentSpaceLoading={stored.loading}
      hasParentFailed={hasParentFailed}
      retry={retry}
      list={list}
      goBack={() => navigator.popScreen(forward)}
      {...{ goToCreator, goToParentSpace, createRemix, selectSpace }}
    />
  );
}

/** Lists the public remixes of a space, and creates a new one. */
export function RemixCollectionScreenComponent({ remixParentID, navigator }: ScreenProps) {
  const { id } = useContext(LoggedInContext);
  return (
    <SpaceRemixContainer userId={id} generateUUID={uuid.random}>
      {({ remixSpace, loading, error }) => (
        <RemixCollectionContainer
          remixParentID={remixParentID}
          navigator={navigator}
          remixSpace={remixSpace}
          remixSpaceLoading={loading}
          remixSpaceError={error}
        />
      )}
    </SpaceRemixContainer>
  );
}
