import type { PassedInSpace } from '#/app/navigation/mainScreens';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';

/** The 3D editor of a space. It passes the space back to the edit screen when it closes. */
export const editorScreenOf = (space: PassedInSpace, publishFlow?: boolean): ScreenDescriptor => ({
  name: 'REMOTE_PLAY',
  space,
  passedInSpace: space,
  layerName: 'Composer',
  commentsOpen: false,
  shareOpen: false,
  externalUrl: '',
  editMode: true,
  publishFlow,
});
