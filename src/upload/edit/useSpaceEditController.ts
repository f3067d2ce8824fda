import { type ReactNode, useState } from 'react';
import type { PassedInSpace } from '#/app/navigation/mainScreens';

export interface SpaceEdits {
  editedSpace: PassedInSpace;
  onSpaceChange<Field extends keyof PassedInSpace>(field: Field, value: PassedInSpace[Field]): void;
  /** The text in the caption editor. */
  tempCaption: string;
  onCaptionChangeTemp(caption: string): void;
  onVisibilityEdit: boolean;
  toggleVisiblityScreen(): void;
}

interface Props {
  /** Only the first value counts, so a refetch does not undo the user's changes. */
  initialSpace: PassedInSpace;
  children(edits: SpaceEdits): ReactNode;
}

/** Holds the unsaved changes to a space. */
export function SpaceEditController({ initialSpace, children }: Props) {
  const [editedSpace, setEditedSpace] = useState(initialSpace);
  const [tempCaption, onCaptionChangeTemp] = useState(initialSpace.caption ?? '');
  const [onVisibilityEdit, setVisibilityEdit] = useState(false);
  return children({
    editedSpace,
    onSpaceChange: (field, value) => setEditedSpace((space) => ({ ...space, [field]: value })),
    tempCaption,
    onCaptionChangeTemp,
    onVisibilityEdit,
    toggleVisiblityScreen: () => setVisibilityEdit(!onVisibilityEdit),
  });
}
