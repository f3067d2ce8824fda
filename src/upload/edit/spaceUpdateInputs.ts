import type { PassedInSpace } from '#/app/navigation/mainScreens';
import type { Privacy, SpaceUpdate } from '#/data/schema';
import { isDraft, privacyTypes } from '#/data/spaces/privacySettings';
import type { SpaceMin } from '#/data/types';

type Input = SpaceUpdate & { remixParentID: string | null };

/** The privacy that the user has chosen. The publish flow makes a draft public unless they choose otherwise. */
export function publishPrivacyOf(space: PassedInSpace, publishFlow = false): Privacy {
  const privacy = space.newPrivacy ?? space.privacy;
  return publishFlow && isDraft(privacy) ? privacyTypes.PUBLIC : privacy;
}

function commonInput(edited: PassedInSpace, stored: SpaceMin, privacy: Privacy | undefined): Input {
  const { name, pointOfInterest: poi } = edited;
  return {
    id: stored.id,
    remixParentID: stored.remixParentID,
    // The service rejects the whole update when the name is blank.
    ...(name?.trim() ? { name } : {}),
    pointOfInterest: poi && {
      id: poi.id,
      name: poi.name,
      city: poi.city,
      state: poi.state,
      latitude: poi.location?.latitude,
      longitude: poi.location?.longitude,
    },
    place: edited.place ?? null,
    ...(privacy && privacy !== edited.privacy ? { privacy } : {}),
  };
}

const detailsOf = ({ caption, hideGPS }: PassedInSpace) => ({ caption, hideGPS });

/** What the edit screen saves. In the publish flow the privacy is left to the publish step. */
export const saveInputOf = (edited: PassedInSpace, stored: SpaceMin, publishFlow = false): Input => ({
  ...commonInput(edited, stored, publishFlow ? undefined : edited.newPrivacy),
  ...detailsOf(edited),
});

export const publishInputOf = (
  edited: PassedInSpace,
  stored: SpaceMin,
  { publishFlow, enableHideGPSPin }: { publishFlow?: boolean; enableHideGPSPin: boolean },
): Input => ({
  ...commonInput(edited, stored, publishPrivacyOf(edited, publishFlow)),
  ...(enableHideGPSPin && detailsOf(edited)),
});
