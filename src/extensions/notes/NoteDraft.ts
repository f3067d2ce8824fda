import { almostEquals } from '#/host/manipulation/almostEquals';
import type { SpatialNotesExtension } from './SpatialNotesExtension';
import type { ClientNote, NoteLocation } from './store/ClientNote';

/** A camera within this distance of the saved viewpoint on every axis has not moved, in metres. */
const VIEWPOINT_TOLERANCE = 0.01;

const hasMoved = (viewpoint: NoteLocation, saved: NoteLocation): boolean =>
  !almostEquals.vector3(viewpoint.cameraPosition, saved.cameraPosition, VIEWPOINT_TOLERANCE);

type NoteTexts = Pick<ClientNote, 'title' | 'body'>;

/** The unsaved edits of the open note: its texts and its viewpoint. The pinned point never changes. */
export class NoteDraft {
  /** What the user has typed, by note id. It outlives the closing of its note until a save succeeds. */
  private readonly texts = new Map<string, Partial<NoteTexts>>();

  constructor(private readonly notes: SpatialNotesExtension) {}

  readonly onChangeTitle = (title: string): void => this.onTyped({ title });
  readonly onChangeBodyText = (body: string): void => this.onTyped({ body });

  /** Returns the state of a note's fields. They always show the draft, so a card that remounts loses nothing. */
  stateOf(note: ClientNote | undefined, locationIsEdited: boolean) {
    const { title, body } = note ? this.textsOf(note) : { title: '', body: '' };
    return {
      editedTitleText: title,
      editedBodyText: body,
      locationIsEdited,
      noteWasEdited: locationIsEdited || (note !== undefined && (title !== note.title || body !== note.body)),
    };
  }

  /** Turning the camera in place is not an edit. */
  detectViewpointEdit(): void {
    const { currentNote, locationIsEdited } = this.notes.state;
    if (!currentNote || locationIsEdited) return;
    if (hasMoved(this.refreshLocation(), currentNote.location)) {
      this.notes.setState({ locationIsEdited: true, noteWasEdited: true });
    }
  }

  /** Makes the camera's present pose the viewpoint that a save would store. */
  refreshLocation(): NoteLocation {
    const { currentNote, editedNoteLocation } = this.notes.state;
    if (currentNote) this.notes.readViewpoint(currentNote.location.position, editedNoteLocation);
    return editedNoteLocation;
  }

  /** Saves the text fields and the viewpoint. */
  readonly onConfirmEdit = (): void => {
    const { noteManager, state } = this.notes;
    const note = noteManager.getCurrentNote();
    if (!note || !state.currentNote) return;
    this.notes.logEvent('notes_edited', { id: note.id });
    this.notes.setState({ showConfirmSpinner: true });
    this.save(note, state.locationIsEdited ? this.refreshLocation() : undefined);
  };

  /** Saves the texts of all notes. A viewpoint is saved only on request, since every look around changes it. */
  saveTexts(kind?: 'checkpoint'): void {
    for (const note of this.notes.getSortedNotes()) {
      if (this.texts.has(note.id)) this.save(note, undefined, kind);
    }
  }

  /** Keeps what has changed since the save was sent. */
  onSaved(note: ClientNote): void {
    const typed = Object.entries(this.texts.get(note.id) ?? {});
    const unsaved = typed.filter(([field, text]) => text !== note[field as keyof NoteTexts]);
    if (unsaved.length > 0) this.texts.set(note.id, Object.fromEntries(unsaved));
    else this.texts.delete(note.id);

    const { currentNote, editedNoteLocation } = this.notes.state;
    const isViewpointSaved = note.id === currentNote?.id && !hasMoved(editedNoteLocation, note.location);
    this.notes.setState({
      showConfirmSpinner: false,
      ...(isViewpointSaved && { locationIsEdited: false }),
      // The notice of an earlier failure may not have been shown yet.
      ...(this.texts.size === 0 && { showConfirmUpdateFailed: false }),
    });
  }

  discardTexts(noteID = this.notes.state.currentNote?.id ?? ''): void {
    this.texts.delete(noteID);
  }

  private onTyped(texts: Partial<NoteTexts>): void {
    const { api, noteManager, state } = this.notes;
    const note = noteManager.getCurrentNote();
    if (!note) return;
    // The app then waits for a save before it closes the editor.
    if (!this.texts.has(note.id)) api.space.makeRepublishable();
    this.texts.set(note.id, { ...this.texts.get(note.id), ...texts });
    this.notes.setState(this.stateOf(note, state.locationIsEdited));
  }

  private textsOf({ id, title, body }: ClientNote): NoteTexts {
    return { title, body, ...this.texts.get(id) };
  }

  private save(note: ClientNote, location?: NoteLocation, kind?: 'checkpoint'): void {
    const { title, body } = this.textsOf(note);
    void this.notes.noteManager.updateNoteTextAndLocation(note.id, title, body, location, kind);
  }
}
