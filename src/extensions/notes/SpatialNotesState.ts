import type { Entity } from '#/runtime';
import { type ClientNote, type ClientNoteMedia, createNoteLocation } from './store/ClientNote';

/** Returns the state that the notes screens render, as it is before the mount. */
export const createSpatialNotesState = () => ({
  noteCount: 0,
  /** False while the camera flies to the note. */
  showNote: true,
  /** In View, the user has folded the card away. */
  noteIsMinimized: false,
  currentNote: null as ClientNote | null,
  /** The enlarged image. */
  selectedMedia: null as ClientNoteMedia | null,
  draggingNoteEntity: null as Entity | null,
  /** The working title, body or viewpoint differs from the stored note. */
  noteWasEdited: false,
  locationIsEdited: false,
  showConfirmDelete: false,
  showConfirmRemoveMedia: false,
  showConfirmRevert: false,
  showConfirmLeaveNote: false,
  showConfirmDeleteFailed: false,
  showConfirmUpdateFailed: false,
  /** The failure concerns an image, for which no later save of texts makes up. */
  hasImageFailed: false,
  showConfirmPopulateFailed: false,
  showNoteSummaryView: false,
  isEditingTitle: false,
  isEditingBody: false,
  editedTitleText: '',
  editedBodyText: '',
  /** Changed in place. */
  editedNoteLocation: createNoteLocation(),
  showConfirmSpinner: false,
  showDeleteSpinner: false,
  reorderEnabled: true,
});

export type SpatialNotesState = ReturnType<typeof createSpatialNotesState>;
