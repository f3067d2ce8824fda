import type { ReactElement } from 'react';
import { ConfirmDialog, OkayDialog } from '#/ui/panelKit/dialogs';
import { RevertFlags, NotesConstants as Texts, UITestIDs } from '../NotesConstants';
import type { SpatialNotesExtension } from '../SpatialNotesExtension';

/** Picks the prompt that names what would be lost. */
function promptFor({ state }: SpatialNotesExtension, prompts: readonly string[]): string {
  const index =
    (state.editedTitleText !== state.currentNote?.title ? RevertFlags.Title : 0) +
    (state.editedBodyText !== state.currentNote?.body ? RevertFlags.Body : 0) +
    (state.locationIsEdited ? RevertFlags.Camera : 0);
  const prompt = prompts[index];
  if (!prompt) throw new Error('error, unhandled message case');
  return prompt;
}

const question = (text: string, onYes: () => void, onNo: () => void, testID?: string) => (
  <ConfirmDialog
    key={text}
    promptText={text}
    onConfirmCb={onYes}
    onCancelCb={onNo}
    confirmButtonTestID={testID}
  />
);

const notice = (text: string, onOk: () => void) => (
  <OkayDialog key={text} promptText={text} onConfirmCb={onOk} />
);

/** Returns the dialog that shows now, if any, since two would overlap. Those about a note wait until one is shown. */
export function noteDialogs(notes: SpatialNotesExtension): ReactElement[] {
  const { state } = notes;
  const notePrompts = [
    state.showConfirmDelete &&
      question(Texts.DELETE_NOTE_PROMPT_TEXT, notes.onConfirmDeleteConfirm, notes.onConfirmDeleteCancel),
    state.showConfirmRevert &&
      question(
        promptFor(notes, Texts.REVERT_NOTE_PROMPT_TEXT),
        notes.onConfirmRevertConfirm,
        notes.onConfirmRevertCancel,
      ),
    state.showConfirmLeaveNote &&
      question(
        promptFor(notes, Texts.LEAVE_NOTE_PROMPT_TEXT),
        notes.onConfirmLeaveNoteConfirm,
        notes.onConfirmLeaveNoteCancel,
        UITestIDs.ConfirmLeaveNoteButton,
      ),
    state.showConfirmDeleteFailed &&
      notice(Texts.DELETE_NOTE_FAILED_PROMPT_TEXT, notes.onConfirmDeleteFailed),
    // A failed create or upload must not take the keyboard away in the middle of a word, and a save may make up for it.
    state.showConfirmUpdateFailed &&
      !state.showConfirmSpinner &&
      !state.isEditingTitle &&
      !state.isEditingBody &&
      notice(Texts.UPDATE_NOTE_FAILED_PROMPT_TEXT, notes.onConfirmUpdateFailed),
    state.showConfirmRemoveMedia &&
      question(
        Texts.REMOVE_MEDIA_PROMPT_TEXT,
        notes.onConfirmRemoveMediaConfirm,
        notes.onConfirmRemoveMediaCancel,
      ),
  ];
  return [
    ...(state.currentNote && state.showNote ? notePrompts : []),
    state.showConfirmPopulateFailed &&
      notice(Texts.POPULATE_FAILED_PROMPT_TEXT, notes.onConfirmPopulateFailed),
  ]
    .filter((dialog) => dialog !== false)
    .slice(-1);
}
