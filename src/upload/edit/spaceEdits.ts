import { useEffect } from 'react';
import type { EditableField, PassedInSpace, SpaceEditParams } from '#/app/navigation/mainScreens';
import type { Navigator } from '#/core/types/Navigator';
import type { SpaceMin } from '#/data/types';
import { publishPrivacyOf } from './spaceUpdateInputs';
import { useIsUpdating } from './updateInOrder';

type Edits = Partial<Pick<PassedInSpace, EditableField>>;

export const editSpace = (space: PassedInSpace, edits: Edits = {}): PassedInSpace => ({
  ...space,
  ...edits,
  editedFields: [...new Set([...(space.editedFields ?? []), ...(Object.keys(edits) as EditableField[])])],
});

/** A blank title is not saved, so the next screen shows the stored one. */
export function withoutBlankName(space: PassedInSpace, stored?: SpaceMin): PassedInSpace {
  if (space.name?.trim() || !stored) return space;
  return {
    ...space,
    name: stored.name,
    editedFields: space.editedFields?.filter((field) => field !== 'name'),
  };
}

function isSame(field: EditableField, a: PassedInSpace, b: PassedInSpace): boolean {
  if (field === 'pointOfInterest') return a[field]?.id === b[field]?.id && a[field]?.name === b[field]?.name;
  // An empty field may be stored as null.
  return (a[field] || null) === (b[field] || null);
}

/** Lays the edits over the stored space. */
function layOver(
  stored: SpaceMin,
  edited: PassedInSpace | undefined,
  { publishFlow, isUpdating }: { publishFlow?: boolean; isUpdating: boolean },
): PassedInSpace {
  const space: PassedInSpace = {
    ...stored,
    newPrivacy: publishPrivacyOf(stored, publishFlow),
    editedFields: [],
  };
  if (!edited) return space;
  const isUnsaved = (field: EditableField) => isUpdating || !isSame(field, edited, space);
  const fields = edited.editedFields?.filter(isUnsaved) ?? [];
  const edits = Object.fromEntries(fields.map((field) => [field, edited[field]]));
  return { ...editSpace(space, edits), place: edited.place, tempCaption: edited.tempCaption };
}

const countOf = (space?: PassedInSpace) => space?.editedFields?.length ?? 0;

interface Options extends SpaceEditParams {
  /** What the service holds, as far as it has been read. */
  stored: SpaceMin | undefined;
  navigator: Pick<Navigator<SpaceEditParams>, 'setScreenProps'>;
}

/** Returns the space as the user has edited it. The edits are kept in the screen's props. */
export function useEditedSpace({ spaceID, stored, passedInSpace, publishFlow, navigator }: Options) {
  const isUpdating = useIsUpdating(spaceID);
  const space = stored ? layOver(stored, passedInSpace, { publishFlow, isUpdating }) : passedInSpace;
  const isAnyStored = countOf(space) < countOf(passedInSpace);
  useEffect(() => {
    // An edit that is stored must not be sent again later, when it could undo what another device has saved.
    if (isAnyStored) navigator.setScreenProps({ passedInSpace: space });
  });
  return space;
}
