import { useContext } from 'react';
import type { PassedInSpace } from '#/app/navigation/mainScreens';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { SpaceMinByID } from '#/data/documents/spaces';
import { useSpaceByID } from '#/data/spaces/spaceQueries';
import type { PlaceDetails } from '#/platform/placeSearch/types';
import { editSpace } from '../edit/spaceEdits';
import { withSpaceEditBackHandler } from '../edit/withSpaceEditBackHandler';
import { SpacePlaceholder } from '../SpacePlaceholder';
import { useTransitions } from '../useTransitions';
import { useWhenActive } from '../useWhenActive';
import { formatPlace, formatPOI } from './formatters';
import { SelectPOIPresentational } from './SelectPOIPresentational';

function relocate(space: PassedInSpace, details: PlaceDetails): PassedInSpace {
  const poi = formatPOI(details);
  const old = space.pointOfInterest;
  const location = { ...old?.location, latitude: poi.latitude, longitude: poi.longitude };
  const pointOfInterest = { __typename: 'PointOfInterest' as const, ...old, ...poi, location };
  return { ...editSpace(space, { pointOfInterest }), place: formatPlace(details) };
}

function UpdateSpacePOIScreen(props: PropsOfScreen<'UPDATE_SPACE_POI'>) {
  const { spaceID, passedInSpace, publishFlow, navigator } = props;
  const { enableSpaceCreateWithoutPOI } = useContext(FlagsContext).settings;
  const { forward } = useTransitions();
  const whenActive = useWhenActive(navigator, 'UPDATE_SPACE_POI');
  const stored = useSpaceByID({ spaceID: passedInSpace ? null : spaceID, query: SpaceMinByID });
  const space = passedInSpace ?? stored.space;
  if (!space) return <SpacePlaceholder loading={stored.loading} navigator={navigator} />;

  const edit = (edited: PassedInSpace | undefined) =>
    whenActive(() =>
      navigator.pushScreen({ name: 'SPACE_EDIT', spaceID, passedInSpace: edited, publishFlow }, forward),
    );
  return (
    <SelectPOIPresentational
      title="Edit Location"
      percentFilled={0}
      userLocation={space.location}
      defaultPlaceName={space.pointOfInterest?.name}
      enableSkip={enableSpaceCreateWithoutPOI}
      onBack={() => edit(passedInSpace)}
      onSkip={() => edit(passedInSpace)}
      onChangePOI={(details) => edit(relocate(space, details))}
    />
  );
}

/** Picks a new point of interest and passes it to the edit screen, which saves it. */
export const UpdateSpacePOIScreenComponent = withSpaceEditBackHandler(UpdateSpacePOIScreen);
