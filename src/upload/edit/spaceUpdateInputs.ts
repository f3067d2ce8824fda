import type { EditableField, PassedInSpace } from '#/app/navigation/mainScreens';
import type { Privacy, SpaceUpdate } from '#/data/schema';
import { isDraft, privacyTypes } from '#/data/spaces/privacySettings';

type Input = SpaceUpdate & { remixParentID: string | null };

/** The privacy that the user has chosen. The publish flow makes a draft public unless they choose otherwise. */
export function publishPrivacyOf(space: PassedInSpace, publishFlow = false): Privacy {
  const privacy = space.newPrivacy ?? space.privacy;
  return publishFlow && isDraft(privacy) ? privacyTypes.PUBLIC : privacy;
}

/** The input of an update for each edited field. The service keeps what an update leaves out. */
const CHANGES: Record<EditableField, (space: PassedInSpace) => Partial<SpaceUpdate>> = {
  // The service rejects the whole update when the name is blank.
  name: ({ name }) => (name?.trim() ? { name } : {}),
  caption: ({ caption }) => ({ caption }),
  hideGPS: ({ hideGPS }) => ({ hideGPS }),
  newPrivacy: ({ newPrivacy }) => ({ privacy: newPrivacy }),
  pointOfInterest: ({ pointOfInterest: poi, place = null }) => ({
    pointOfInterest: poi && {
      id: poi.id,
      name: poi.name,
      city: poi.city,
      state: poi.state,
      latitude: poi.location?.latitude,
      longitude: poi.location?.longitude,
    },
    place,
  }),
};

function changesOf(space: PassedInSpace, omitted: EditableField[]): Partial<SpaceUpdate> {
  const fields = (space.editedFields ?? []).filter((field) => !omitted.includes(field));
  return Object.assign({}, ...fields.map((field) => CHANGES[field](space)));
}

const idsOf = ({ id, remixParentID }: PassedInSpace) => ({ id, remixParentID });

/** What the edit screen saves, if anything. In the publish flow the privacy is left to the publish step. */
export function saveInputOf(space: PassedInSpace, publishFlow = false): Input | null {
  const changes = changesOf(space, publishFlow ? ['newPrivacy'] : []);
  return Object.keys(changes).length > 0 ? { ...idsOf(space), ...changes } : null;
}

export function publishInputOf(
  space: PassedInSpace,
  { publishFlow, enableHideGPSPin }: { publishFlow?: boolean; enableHideGPSPin: boolean },
): Input {
  const privacy = publishPrivacyOf(space, publishFlow);
  return {
    ...idsOf(space),
    ...changesOf(space, enableHideGPSPin ? ['newPrivacy'] : ['newPrivacy', 'caption', 'hideGPS']),
    ...(privacy !== space.privacy && { privacy }),
  };
}
