import { Transform } from '#/runtime';
import type { PressReleaseEvent } from '#/ui/panelKit/pressEvents';
import type { SpatialNotesExtension } from './SpatialNotesExtension';
import { BillboardComponent } from './scene/BillboardComponent';
import type { ClientNote } from './store/ClientNote';

/**
 * Drags a new note out of the create button and into the scene. Lifting over the button gives press-out, press and
 * release, in that order.
 */
export class NewNoteDrag {
  /** A touch that began on the create button is still down. */
  isCreateNoteButtonFocused = false;
  private createNotePressOutCount = 0;
  /** The note being dragged, which the store does not have yet. */
  private localNote: ClientNote | null = null;

  constructor(private readonly notes: SpatialNotesExtension) {}

  readonly onPressIn = (): void => {
    const { api, cameraController, dragManager } = this.notes;
    if (!this.isCreateNoteButtonFocused) this.notes.logEvent('notes_create_new');
    this.isCreateNoteButtonFocused = true;
    cameraController.setEnabled(false);
    api.viewUtils.disableControls();
    dragManager.setGeneralScaleFactorDirection(false);
  };

  readonly onPressOut = (event?: { nativeEvent?: object }): void => {
    // The gesture has been cancelled.
    if (!this.isCreateNoteButtonFocused) return;
    this.createNotePressOutCount++;
    if (!this.localNote) {
      const isMouse = (event?.nativeEvent as { type?: string } | undefined)?.type === 'mousemove';
      this.start(!isMouse);
    }
    this.notes.dragManager.setGeneralScaleFactorDirection(true);
  };

  readonly onPressMove = (event: PressReleaseEvent): void => {
    const { canvas, camera, dragManager } = this.notes;
    dragManager.raycast(event.getNormalizedX(canvas.width), event.getNormalizedY(canvas.height), camera);
  };

  readonly onPress = (): void => {
    if (this.createNotePressOutCount > 1) this.notes.logEvent('notes_create_cancel');
    this.cancel();
  };

  readonly onRelease = (): void => {
    if (!this.isCreateNoteButtonFocused) return;
    this.place();
    this.notes.logEvent('notes_create_confirm');
  };

  /** Also ends a gesture that will get no release: the touch was cancelled, or the button unmounted. */
  readonly cancel = (): void => {
    if (!this.isCreateNoteButtonFocused) return;
    const { note } = this.end();
    if (note) this.notes.spatialNoteManager.removeNoteEntity(note.id);
  };

  private start(isUsingTouch: boolean): void {
    const { dragManager, noteManager, spatialNoteManager } = this.notes;
    this.localNote = noteManager.createEmptyNote();
    const marker = spatialNoteManager.createNoteEntity(this.localNote);
    marker.tryDetach(BillboardComponent);
    this.notes.setState({ draggingNoteEntity: marker });
    dragManager.setUsingTouch(isUsingTouch);
    dragManager.startDragging(marker);
  }

  private place(): void {
    const { notes } = this;
    const { marker, note } = this.end();
    if (!marker || !note) return;
    if (!marker.tryGetScene()) {
      notes.spatialNoteManager.removeNoteEntity(note.id);
      return;
    }
    notes.readViewpoint(marker.transform().getWorldTransform(new Transform()).position, note.location);
    notes.noteManager.uploadNewNote(note);
    notes.billboardManager.applyBillboard(marker.attach(new BillboardComponent()));
    notes.setCurrentNote(note.id);
    notes.setState({ showNote: true });
  }

  /** Returns what was being dragged, if anything. */
  private end() {
    const { api, dragManager, state } = this.notes;
    const dragged = { marker: state.draggingNoteEntity, note: this.localNote };
    this.isCreateNoteButtonFocused = false;
    this.createNotePressOutCount = 0;
    this.localNote = null;
    dragManager.endDragging();
    this.notes.setState({ draggingNoteEntity: null });
    // In the remote view the orbit camera takes them over again when a note opens.
    api.viewUtils.enableControls();
    return dragged;
  }
}
