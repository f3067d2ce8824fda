import { useState } from 'react';
import type { EditableField, PassedInSpace, SpaceEditParams } from '#/app/navigation/mainScreens';
import type { Navigator } from '#/core/types/Navigator';
import { editSpace } from './spaceEdits';

/** Edits a space in the props of its screen, where the changes outlive a notification that covers the form. */
export function useSpaceEditController(
  space: PassedInSpace,
  navigator: Pick<Navigator<SpaceEditParams>, 'setScreenProps'>,
) {
  const [onVisibilityEdit, setVisibilityEdit] = useState(false);
  const caption = space.caption ?? '';
  const setSpace = (passedInSpace: PassedInSpace) => navigator.setScreenProps({ passedInSpace });
  return {
    onSpaceChange<Field extends EditableField>(field: Field, value: PassedInSpace[Field]) {
      setSpace({ ...editSpace(space, { [field]: value }), tempCaption: undefined });
    },
    /** The text in the caption editor. */
    tempCaption: space.tempCaption ?? caption,
    onCaptionChangeTemp(text: string) {
      setSpace({ ...space, tempCaption: text === caption ? undefined : text });
    },
    onVisibilityEdit,
    toggleVisiblityScreen: () => setVisibilityEdit(!onVisibilityEdit),
  };
}
