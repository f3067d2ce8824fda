import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { ExtensionBase } from '#/editor/contract/ExtensionBase';
import { type ExtensionMode, ExtensionModes } from '#/editor/contract/ExtensionModes';
import { DragSelectInputProcessor, type PointerArgs } from '#/editor/gestures/DragSelectInputProcessor';
import { ListenerManager } from '#/editor/gestures/ListenerManager';
import { HostAppEvents, WebViewAppEvents } from '#/host/appEvents';
import { raycastAgainstSpheres, sortSphereHitsIntoViewcastHits } from '#/host/casting/sphereProxies';
import { almostEquals } from '#/host/manipulation/almostEquals';
import {
  type Entity,
  type LifecyclePayload,
  MouseCodes,
  NativeEventInputs,
  Ray,
  RoomActions,
  Transform,
  type Vector3,
  ViewModes,
} from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';
import type { PickedImage } from '#/ui/panelKit/ImageFilePicker';
import type { PressReleaseEvent } from '#/ui/panelKit/pressEvents';
import { DummyCameraController, OrbitalCameraController, OrbitalTransform } from './orbit/OrbitalCameraIndex';
import { createSpatialNotesState, type SpatialNotesState } from './SpatialNotesState';
import { BillboardComponent } from './scene/BillboardComponent';
import { BillboardEntityManager } from './scene/BillboardEntityManager';
import { getDeviceToScene, toScenePose } from './scene/deviceFrame';
import { SpatialNoteComponent } from './scene/SpatialNoteComponent';
import { SpatialNoteDragManager } from './scene/SpatialNoteDragManager';
import { SpatialNoteManager } from './scene/SpatialNoteManager';
import { type ClientNote, copyNoteLocation, type NoteLocation } from './store/ClientNote';
import { NoteManager, type NoteUpdateKind } from './store/NoteManager';

/** A camera within this distance of the saved viewpoint on every axis has not moved, in metres. */
const VIEWPOINT_TOLERANCE = 0.01;

const hasMoved = (viewpoint: NoteLocation, saved: NoteLocation): boolean =>
  !almostEquals.vector3(viewpoint.cameraPosition, saved.cameraPosition, VIEWPOINT_TOLERANCE);

const CLOSED_QUESTIONS = {
  showConfirmDelete: false,
  showConfirmRevert: false,
  showConfirmLeaveNote: false,
  showConfirmRemoveMedia: false,
};
const CLOSED_PROMPTS = { ...CLOSED_QUESTIONS, showNoteSummaryView: false };

type NoteTexts = Pick<ClientNote, 'title' | 'body'>;

const noteIDOf = (entity?: Entity | null) => entity?.tryGet(SpatialNoteComponent)?.state().id ?? null;

/** Notes pinned to points of a space: the controller behind the markers, the camera flights and the notes screens. */
export class SpatialNotesExtension extends ExtensionBase<SpatialNotesState> {
  override state = createSpatialNotesState();

  cameraController: OrbitalCameraController | DummyCameraController = new DummyCameraController();
  noteManager!: NoteManager;
  spatialNoteManager!: SpatialNoteManager;
  billboardManager!: BillboardEntityManager;
  dragManager!: SpatialNoteDragManager;

  /** A touch that began on the create button is still down. */
  isCreateNoteButtonFocused = false;
  createNotePressOutCount = 0;
  /** The note being dragged in, which the store does not have yet. */
  localNote: ClientNote | null = null;
  totalNoteViewActions = 0;
  private readonly tmps = {
    orbit: new OrbitalTransform(),
    transform: new Transform(),
    ray: new Ray(),
  };

  /** What the user was about to do when the question about leaving the note came up. */
  private afterLeaving: (() => void) | null = null;
  private taps!: DragSelectInputProcessor;
  private inputs!: ListenerManager;
  /** The texts that the user has typed and that are not saved yet, by note id. */
  private readonly drafts = new Map<string, Partial<NoteTexts>>();

  override mount(api: ExtensionAPI): void {
    super.mount(api);
    if (!this.isAR()) {
      this.cameraController = new OrbitalCameraController(api.viewUtils, api.inputEmitter.inputEmitter());
      this.cameraController.onOrbitReached(this.onArrival);
    }
    this.setState({ reorderEnabled: Boolean(api.composerFlags.notesEnableReorder) });

    this.billboardManager = new BillboardEntityManager(api.scene);
    this.dragManager = new SpatialNoteDragManager(api);
    const store = new NoteManager(api.graphQLClient, api.space, api.userIsAuthenticated);
    this.noteManager = store;
    // It subscribes first, so the markers are up to date when the listeners below run.
    this.spatialNoteManager = new SpatialNoteManager(store, api.scene, api.viewMode());
    store.onPopulateNotesFailed(() => this.setState({ showConfirmPopulateFailed: true }));
    store.onCurrentNoteChanged(this.openNote);
    store.onNoteAddedSuccess(() => this.setState({ noteCount: store.count() }));
    store.onNoteRemovedSuccess(({ id }) => {
      this.drafts.delete(id);
      this.setState({ noteCount: store.count(), showDeleteSpinner: false });
    });
    store.onNoteUpdatedSuccess(this.onNoteUpdated);
    store.onNoteUpdatedFailed((kind) =>
      this.setState({
        showConfirmUpdateFailed: true,
        ...(kind === 'confirm' && { showConfirmSpinner: false }),
      }),
    );
    store.onNoteRemovedFailed((note) =>
      this.setState({ showDeleteSpinner: false, ...(note && { showConfirmDeleteFailed: true }) }),
    );
    void store.populateNotes().then(() => {
      if (this.isFocused && !store.getCurrentNote() && !this.isCreateNoteButtonFocused) {
        store.setCurrentNoteByOrder(0);
      }
    });

    this.taps = new DragSelectInputProcessor(api.inputEmitter, {
      touchCount: 1,
      mouseButton: MouseCodes.PRIMARY,
    });
    this.taps.onPointerDragEnd(this.onPointerDragEnd);
    this.taps.onPointerSelect(this.onPointerSelect);
    this.taps.setEnabled(true);
    this.inputs = new ListenerManager(api.inputEmitter)
      .registerListener(NativeEventInputs.POINTER_MOVE, ({ x, y, getCamera }) => {
        if (!this.isCreateNoteButtonFocused) this.dragManager.raycast(x, y, getCamera());
      })
      .registerListener(WebViewAppEvents.LEGACY_ENABLE_UI, (isEnabled) => {
        if (!isEnabled) this.saveTexts();
      })
      .registerListener(WebViewAppEvents.SAVE_CHECKPOINT, () => this.saveTexts());
    this.inputs.setEnabled(true);
    api.actionEmitter.on(RoomActions.RESET_ROOM, () => void store.deleteAllNotes());
  }

  override unmount(): void {
    super.unmount();
    this.taps.setEnabled(false);
    this.inputs.setEnabled(false);
    this.cameraController.setEnabled(false);
    this.dragManager.unmount();
    this.logEvent('notes_viewed_totals', {
      viewedUnique: this.noteManager.getNumNotesViewed(),
      viewActions: this.totalNoteViewActions,
      numNotes: this.noteManager.count(),
    });
  }

  override onEnterFocus(entity?: Entity | null): void {
    this.cameraController.setEnabled(false);
    this.setCurrentNote(noteIDOf(entity));
    if (this.isEditing()) this.spatialNoteManager.loadEditedVisualization();
  }

  override onExitFocus(): void {
    this.onCreateNoteUIPressCancel();
    // Abandons a gesture in progress, whose end would not arrive.
    this.taps.setEnabled(false);
    this.taps.setEnabled(true);
    this.cameraController.setEnabled(false);
    this.saveTexts();
    this.setCurrentNote(null);
    this.setState(CLOSED_PROMPTS);
  }

  override shouldStayFocused(): boolean {
    return this.state.currentNote !== null;
  }

  override releaseCamera(next: () => void): void {
    this.closeNote(next);
  }

  override onChangeMode(_oldMode: ExtensionMode, newMode: ExtensionMode): void {
    this.onCreateNoteUIPressCancel();
    this.setState({ ...CLOSED_PROMPTS, isEditingTitle: false, isEditingBody: false });
    const isEdit = newMode === ExtensionModes.Edit;
    if (isEdit && this.isFocused) this.spatialNoteManager.loadEditedVisualization();

    const { currentNote, locationIsEdited, editedNoteLocation } = this.state;
    if (!currentNote) return;
    if (isEdit) {
      if (!locationIsEdited) copyNoteLocation(currentNote.location, editedNoteLocation);
      this.flyTo(editedNoteLocation);
    } else {
      this.refreshEditedLocation();
    }
    this.autoSelectMedia();
  }

  override onUpdate({ deltaTime }: LifecyclePayload): void {
    this.billboardManager.update();
    if (this.isEditing()) {
      if (this.isFocused) this.dragManager.update(deltaTime);
      this.detectViewpointEdit();
    }
    this.spatialNoteManager.update(this.state.noteWasEdited);
  }

  // Reading

  setCurrentNote(noteID: string | null): void {
    this.noteManager.setCurrentNote(noteID);
  }

  getSortedNotes(): ClientNote[] {
    return this.noteManager.getSortedNotes();
  }

  currentNoteHasContent(): boolean {
    return this.noteManager.currentNoteHasContent();
  }

  noteIsMediaOnly(note: ClientNote | null): boolean {
    return this.noteManager.noteIsMediaOnly(note);
  }

  readonly onNextNote = (): void => this.stepTo(this.noteManager.maybeGetNextNote(), 'notes_view_next');
  readonly onPreviousNote = (): void =>
    this.stepTo(this.noteManager.maybeGetPreviousNote(), 'notes_view_prev');
  readonly onToggleListView = (): void =>
    this.setState({ showNoteSummaryView: !this.state.showNoteSummaryView });

  readonly onToggleNote = (): void => {
    if (this.state.currentNote) this.setState({ noteIsMinimized: !this.state.noteIsMinimized });
  };

  /** Enlarges the note's next image, and after the last one the first. */
  readonly advanceMedia = (): void => {
    const { currentNote, selectedMedia } = this.state;
    if (!currentNote) return;
    const { media } = currentNote;
    const index = media.findIndex(({ id }) => id === selectedMedia?.id);
    this.setState({ selectedMedia: media[(index + 1) % media.length] ?? null });
  };

  // Editing

  readonly onChangeTitle = (title: string): void => this.onTyped({ title });
  readonly onChangeBodyText = (body: string): void => this.onTyped({ body });

  /** Saves the text fields and the viewpoint. The pinned point never changes. */
  readonly onConfirmEdit = (): void => {
    const note = this.noteManager.getCurrentNote();
    if (!note || !this.state.currentNote) return;
    this.logEvent('notes_edited', { id: note.id });
    this.setState({ showConfirmSpinner: true });
    const location = this.state.locationIsEdited ? this.refreshEditedLocation() : undefined;
    this.save(note, location);
  };

  readonly requestCameraPermissions = (): void => {
    this.api.inputEmitter.inputEmitter().emit(HostAppEvents.REQUEST_PERMISSIONS, {
      permission: 'camera',
      title: 'Plenoro needs access to your camera',
      reason: 'to add photos to notes',
    });
  };

  /** The note may have been closed while the image was picked and scaled down. */
  readonly onMediaAdded = (noteID: string, { fileData }: PickedImage): void => {
    this.logEvent('notes_media_add');
    void this.noteManager.addMedia(noteID, fileData);
    // Shows the upload's spinner.
    this.setState({});
  };

  /** Asks first if there are unsaved edits. Calls `next` once the note is closed. */
  closeNote(next = () => {}): void {
    if (this.state.noteWasEdited) {
      this.onShowConfimLeaveNoteDialog();
      this.afterLeaving = next;
    } else {
      this.setCurrentNote(null);
      next();
    }
  }

  // Dialogs

  readonly onShowConfimDeleteDialog = (): void => this.setState({ showConfirmDelete: true });
  readonly onShowConfimRemoveMediaDialog = (): void => this.setState({ showConfirmRemoveMedia: true });
  readonly onShowConfimRevertDialog = (): void => this.setState({ showConfirmRevert: true });
  readonly onShowConfimLeaveNoteDialog = (): void => {
    this.afterLeaving = null;
    this.setState({ showConfirmLeaveNote: true });
  };
  readonly onConfirmDeleteCancel = (): void => this.setState({ showConfirmDelete: false });
  readonly onConfirmRemoveMediaCancel = (): void => this.setState({ showConfirmRemoveMedia: false });
  readonly onConfirmRevertCancel = (): void => this.setState({ showConfirmRevert: false });
  readonly onConfirmLeaveNoteCancel = (): void => this.setState({ showConfirmLeaveNote: false });
  readonly onConfirmDeleteFailed = (): void => this.setState({ showConfirmDeleteFailed: false });
  readonly onConfirmUpdateFailed = (): void => this.setState({ showConfirmUpdateFailed: false });
  readonly onConfirmPopulateFailed = (): void => this.setState({ showConfirmPopulateFailed: false });

  readonly onConfirmDeleteConfirm = (): void => {
    const note = this.noteManager.getCurrentNote();
    if (!note) {
      this.setState({ showConfirmDelete: false, showConfirmDeleteFailed: true });
      return;
    }
    this.logEvent('notes_request_delete', { noteId: note.id });
    this.setState({ showConfirmDelete: false, showDeleteSpinner: true });
    void this.noteManager.deleteNote(note.id);
  };

  readonly onConfirmRemoveMediaConfirm = (): void => {
    const { selectedMedia } = this.state;
    if (selectedMedia) void this.noteManager.removeMediaFromCurrentNote(selectedMedia.id);
    this.setState({ showConfirmRemoveMedia: false });
  };

  readonly onConfirmRevertConfirm = (): void => {
    this.discardDraft();
    this.openNote(this.noteManager.getCurrentNote());
    this.setState({ showNote: true, showConfirmRevert: false });
  };

  readonly onConfirmLeaveNoteConfirm = (): void => {
    this.setState({ showConfirmLeaveNote: false });
    this.discardDraft();
    this.setCurrentNote(null);
    this.afterLeaving?.();
    this.afterLeaving = null;
  };

  // The create button. Lifting over it gives press-out, press and release, in that order.

  readonly onCreateNoteUIPressIn = (): void => {
    if (!this.isCreateNoteButtonFocused) this.logEvent('notes_create_new');
    this.isCreateNoteButtonFocused = true;
    this.holdCamera();
    this.dragManager.setGeneralScaleFactorDirection(false);
  };

  readonly onCreateNoteUIPressOut = (event?: { nativeEvent?: object }): void => {
    // The gesture has been cancelled.
    if (!this.isCreateNoteButtonFocused) return;
    this.createNotePressOutCount++;
    if (!this.state.draggingNoteEntity) {
      const isMouse = (event?.nativeEvent as { type?: string } | undefined)?.type === 'mousemove';
      this.localNote = this.noteManager.createEmptyNote();
      this.startDrag(this.spatialNoteManager.createNoteEntity(this.localNote), !isMouse);
    }
    this.dragManager.setGeneralScaleFactorDirection(true);
  };

  readonly onCreateNoteUIPressMove = (event: PressReleaseEvent): void => {
    const { width, height } = this.canvas;
    this.dragManager.raycast(event.getNormalizedX(width), event.getNormalizedY(height), this.camera);
  };

  readonly onCreateNoteUIPress = (): void => {
    if (this.createNotePressOutCount > 1) this.logEvent('notes_create_cancel');
    this.onCreateNoteUIPressCancel();
  };

  readonly onCreateNoteUIPressRelease = (): void => {
    if (!this.isCreateNoteButtonFocused) return;
    this.isCreateNoteButtonFocused = false;
    this.createNotePressOutCount = 0;
    this.placeDraggedNote();
    this.logEvent('notes_create_confirm');
  };

  /** Also ends a gesture that will get no release: the touch was cancelled, or the button unmounted. */
  readonly onCreateNoteUIPressCancel = (): void => {
    if (!this.isCreateNoteButtonFocused) return;
    this.isCreateNoteButtonFocused = false;
    this.createNotePressOutCount = 0;
    const { note } = this.endDrag();
    if (note) this.spatialNoteManager.removeNoteEntity(note.id);
    this.api.viewUtils.enableControls();
  };

  private startDrag(marker: Entity, isUsingTouch: boolean): void {
    if (this.state.draggingNoteEntity)
      throw new OxlError('cannot drag note, a note is already being dragged');
    marker.tryDetach(BillboardComponent);
    this.holdCamera();
    this.setState({ draggingNoteEntity: marker });
    this.dragManager.setUsingTouch(isUsingTouch);
    this.dragManager.startDragging(marker);
  }

  /** Returns what was being dragged, if anything. */
  private endDrag(): { marker: Entity | null; note: ClientNote | null } {
    const dragged = { marker: this.state.draggingNoteEntity, note: this.localNote };
    this.dragManager.endDragging();
    this.localNote = null;
    if (dragged.marker) this.setState({ draggingNoteEntity: null });
    return dragged;
  }

  private placeDraggedNote(): void {
    const { marker, note } = this.endDrag();
    if (!marker || !note) return;
    // In the remote view the orbit camera takes them over again when the note opens.
    this.api.viewUtils.enableControls();
    if (!marker.tryGetScene()) {
      this.spatialNoteManager.removeNoteEntity(note.id);
      return;
    }
    this.readViewpoint(marker.transform().getWorldTransform(this.tmps.transform).position, note.location);
    this.noteManager.uploadNewNote(note);
    this.billboardManager.applyBillboard(marker.attach(new BillboardComponent()));
    this.setCurrentNote(note.id);
    this.setState({ showNote: true });
  }

  private holdCamera(): void {
    this.cameraController.setEnabled(false);
    this.api.viewUtils.disableControls();
  }

  // Taps

  private readonly onPointerDragEnd = (): void => {
    if (!this.isCreateNoteButtonFocused) this.placeDraggedNote();
  };

  private readonly onPointerSelect = (pointer: PointerArgs): void => {
    if (this.isCreateNoteButtonFocused) return;
    if (pointer.maxPointers === 1) {
      if (this.state.noteWasEdited) this.onShowConfimLeaveNoteDialog();
      else this.selectAt(pointer);
    }
    this.placeDraggedNote();
  };

  private selectAt(pointer: PointerArgs): void {
    const id = this.findNoteAt(pointer);
    const currentID = this.state.currentNote?.id;
    if (id) {
      if (id !== currentID) this.logEvent('notes_note_select', { id });
      this.totalNoteViewActions++;
    } else if (currentID) {
      this.logEvent('notes_clear_select');
    }
    this.setCurrentNote(id);
  }

  /** The nearest marker along the ray wins, even behind a wall. */
  private findNoteAt({ x, y, getRay }: PointerArgs): string | null {
    const { scene, viewUtils } = this.api;
    const ray = this.tmps.ray.copy(getRay()).applyMatrix4(getDeviceToScene(scene));
    const hits = [...viewUtils.viewcast({ x, y })];
    sortSphereHitsIntoViewcastHits(scene, ray, raycastAgainstSpheres(scene, ray), hits);
    return hits.map(({ id }) => noteIDOf(scene.tryGetEntityByID(id))).find(Boolean) ?? null;
  }

  private stepTo(note: ClientNote | null, event: string): void {
    if (!note) return;
    this.logEvent(event, { id: note.id });
    this.totalNoteViewActions++;
    this.setCurrentNote(note.id);
  }

  // The current note

  /** Flies to the note. Drops an unsaved viewpoint, but keeps unsaved texts. */
  private readonly openNote = (note: ClientNote | undefined): void => {
    if (note) this.onCreateNoteUIPressCancel();
    this.setState({
      ...this.editState(note, false),
      // A question raised while its note was being deleted must not apply to the next one.
      ...CLOSED_QUESTIONS,
      showNote: this.isAR(),
      currentNote: note ?? null,
      selectedMedia: null,
      isEditingTitle: false,
      isEditingBody: false,
    });
    this.autoSelectMedia();
    if (note && this.isFocused) this.flyTo(note.location);
    else this.cameraController.setEnabled(false);
  };

  private readonly onArrival = (): void => {
    this.refreshEditedLocation();
    this.setState({ showNote: true });
  };

  private readonly onNoteUpdated = (note: ClientNote, kind?: NoteUpdateKind): void => {
    const { currentNote, selectedMedia, locationIsEdited, editedNoteLocation } = this.state;
    const changes: Partial<SpatialNotesState> = {};
    if (kind === 'confirm') {
      changes.showConfirmSpinner = false;
      this.forgetSavedTexts(note);
      // The notice of an earlier failure may not have been shown yet.
      if (this.drafts.size === 0) changes.showConfirmUpdateFailed = false;
    }
    if (note.id === currentNote?.id) {
      const isViewpointSaved = kind === 'confirm' && !hasMoved(editedNoteLocation, note.location);
      Object.assign(changes, this.editState(note, locationIsEdited && !isViewpointSaved));
      changes.currentNote = note;
      if (kind === 'mediaRemove' && !note.media.some(({ id }) => id === selectedMedia?.id)) {
        changes.selectedMedia = null;
      }
    }
    this.setState(changes);
  };

  private onTyped(texts: Partial<NoteTexts>): void {
    const note = this.noteManager.getCurrentNote();
    if (!note) return;
    // The app then waits for a save before it closes the editor.
    if (!this.drafts.has(note.id)) this.api.space.makeRepublishable();
    this.drafts.set(note.id, { ...this.drafts.get(note.id), ...texts });
    this.setState(this.editState(note, this.state.locationIsEdited));
  }

  private textsOf({ id, title, body }: ClientNote): NoteTexts {
    return { title, body, ...this.drafts.get(id) };
  }

  private hasTextEdits(note: ClientNote): boolean {
    const { title, body } = this.textsOf(note);
    return title !== note.title || body !== note.body;
  }

  /** The fields always show the draft, so a card that remounts loses nothing. */
  private editState(note: ClientNote | undefined, locationIsEdited: boolean) {
    const texts = note && this.textsOf(note);
    return {
      editedTitleText: texts?.title ?? '',
      editedBodyText: texts?.body ?? '',
      locationIsEdited,
      noteWasEdited: locationIsEdited || (note !== undefined && this.hasTextEdits(note)),
    };
  }

  /** What was typed since the save is still unsaved. */
  private forgetSavedTexts(note: ClientNote): void {
    const draft = Object.entries(this.drafts.get(note.id) ?? {});
    const unsaved = draft.filter(([field, text]) => text !== note[field as keyof NoteTexts]);
    if (unsaved.length > 0) this.drafts.set(note.id, Object.fromEntries(unsaved));
    else this.drafts.delete(note.id);
  }

  private discardDraft(): void {
    this.drafts.delete(this.state.currentNote?.id ?? '');
  }

  private save(note: ClientNote, location?: NoteLocation): void {
    const { title, body } = this.textsOf(note);
    void this.noteManager.updateNoteTextAndLocation(note.id, title, body, location);
  }

  /** Saves all drafts. A viewpoint is saved only on request, since every look around changes it. */
  private saveTexts(): void {
    for (const note of this.getSortedNotes()) if (this.drafts.has(note.id)) this.save(note);
  }

  private autoSelectMedia(): void {
    const { currentNote, selectedMedia } = this.state;
    if (!selectedMedia && this.noteIsMediaOnly(currentNote)) {
      this.setState({ selectedMedia: currentNote?.media[0] ?? null });
    }
  }

  // The viewpoint

  private flyTo({ cameraPosition, cameraOrientation, position }: NoteLocation): void {
    const orbit = this.tmps.orbit.setFromEyeAndPeripheralTarget(cameraPosition, cameraOrientation, position);
    this.cameraController.setEnabled(true);
    this.cameraController.animateToNewOrbit(orbit);
  }

  /** Turning the camera in place is not an edit. */
  private detectViewpointEdit(): void {
    const { currentNote, locationIsEdited } = this.state;
    if (!currentNote || locationIsEdited || this.isAR() || this.cameraController.isAnimating()) return;
    if (hasMoved(this.refreshEditedLocation(), currentNote.location)) {
      this.setState({ locationIsEdited: true, noteWasEdited: true });
    }
  }

  private refreshEditedLocation(): NoteLocation {
    const { currentNote, editedNoteLocation } = this.state;
    if (currentNote) this.readViewpoint(currentNote.location.position, editedNoteLocation);
    return editedNoteLocation;
  }

  /** Fills `out` with a pinned point and the camera's present pose. */
  private readViewpoint(pinned: Vector3, out: NoteLocation): void {
    out.position.copy(pinned);
    if (this.isAR()) {
      // The view utilities have no camera in AR.
      const pose = toScenePose(this.api.scene, this.camera.getTransform(this.tmps.transform));
      out.cameraPosition.copy(pose.position);
      out.cameraOrientation.copy(pose.quaternion);
    } else {
      this.api.viewUtils.getPosition(out.cameraPosition);
      this.api.viewUtils.getQuaternion(out.cameraOrientation);
    }
  }

  private isAR(): boolean {
    return this.api.viewMode() === ViewModes.AR;
  }

  private isEditing(): boolean {
    return this.mode === ExtensionModes.Edit;
  }

  private logEvent(name: string, parameters?: Record<string, unknown>): void {
    this.api.analytics.logEvent(name, { ...parameters, space: this.api.space.spaceID });
  }
}
