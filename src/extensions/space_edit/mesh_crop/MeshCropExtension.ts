import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { ExtensionBase } from '#/editor/contract/ExtensionBase';
import { ExtensionModes } from '#/editor/contract/ExtensionModes';
import { ListenerManager } from '#/editor/gestures/ListenerManager';
import { WebViewAppEvents } from '#/host/appEvents';
import { Emitter } from '#/platform/events/Emitter';
import {
  type CropRecord,
  type LifecyclePayload,
  log,
  Matrix4,
  parseCropRecord,
  RoomActions,
  Transform,
} from '#/runtime';
import { SpaceField } from '../SpaceField';
import { CropBox } from './CropBox';
import { CropBoxVisualController, createFallbackBox } from './CropBoxVisualController';
import { CropConstants } from './CropConstants';
import { type CropEventEmitter, CropEvents, type CropMutation } from './CropEvents';
import { CropGestureContainer } from './CropGestureContainer';
import { CropSavePoll } from './CropSavePoll';
import { MeshCropGraphQLClient } from './MeshCropGraphQLClient';
import { ObjectModeSelection } from './ObjectModeSelection';

interface MeshCropState {
  /** False while the stored crop is being read. */
  isLoaded: boolean;
  undoLength: number;
  /** True until the box has loaded, and right after a reset. */
  initial: boolean;
  saveAsPanelActive: boolean;
  hasStartedReprocessing: boolean;
}

export interface ProcessingOptions {
  name: string;
  vertexBudget: number;
  textureLevel: number;
}

const toMatrixElements = (transform: Transform): number[] => transform.getMatrix(new Matrix4()).toArray();

/** Lets the owner cut the space's mesh down to a box, which is previewed live and saved as the space's `crop`. */
export class MeshCropExtension extends ExtensionBase<MeshCropState> {
  override state = {
    isLoaded: false,
    undoLength: 1,
    initial: true,
    saveAsPanelActive: false,
    hasStartedReprocessing: false,
  };

  private readonly events: CropEventEmitter = new Emitter();
  /** The box as last loaded, dragged or saved. It also holds an "AUTO" crop until that is adopted. */
  private readonly evaluated = createFallbackBox();
  private shape: CropRecord['shape'] = 'BOX';
  private hasCropData = false;

  private savePoll: CropSavePoll | null = null;
  private gestures!: CropGestureContainer;
  private controller!: CropBoxVisualController;
  private selection!: ObjectModeSelection;
  private client!: MeshCropGraphQLClient;
  private crop!: SpaceField;
  private hostInputs!: ListenerManager;

  override mount(api: ExtensionAPI): void {
    super.mount(api);
    const { events } = this;
    const { ignoreCropSavePolling, editCopyMode } = api.composerFlags;
    if (!ignoreCropSavePolling && !editCopyMode) {
      this.savePoll = new CropSavePoll(CropConstants.SAVE_POLL_FREQUENCY_S, () => this.saveChanges());
    }
    // Listeners run in the order of subscription: the visuals, then the selection, then this extension.
    this.gestures = new CropGestureContainer(api);
    this.controller = new CropBoxVisualController(events, this);
    this.selection = new ObjectModeSelection(events, new CropBox(this.evaluated), this.gestures, api, this);
    this.client = new MeshCropGraphQLClient(api.graphQLClient, api.space.spaceID);
    this.crop = new SpaceField(api.graphQLClient, {
      read: async () => {
        const record = await this.client.getCropData();
        // Without a crop, the box starts as the bounds of this mesh. It is loaded once.
        await api.space.getCollisionGeometry();
        return record;
      },
      write: (record) => this.client.setCropData(record),
    });

    events.on(CropEvents.FACE_CHANGED, () => this.updateCameraControls());
    events.on(CropEvents.OBJECT_CHANGED, () => this.updateCameraControls());
    events.on(CropEvents.CROP_UNDO_PUSHED, ({ length }) =>
      this.setState({ undoLength: length, initial: false }),
    );
    events.on(CropEvents.CROP_MUTATION_SET, (transform) => {
      this.markChanged();
      api.space.updateCrop?.(transform);
    });
    events.on(CropEvents.CROP_MUTATION_UPDATED, (mutation) => this.preview(mutation));
    events.on(CropEvents.CROP_MUTATION_COMPLETED, (mutation) => {
      this.markChanged();
      this.preview(mutation);
    });
    this.hostInputs = new ListenerManager(api.inputEmitter)
      .registerListener(WebViewAppEvents.LEGACY_ENABLE_UI, (isEnabled) => {
        if (!isEnabled) this.saveChanges();
      })
      .registerListener(WebViewAppEvents.SAVE_CHECKPOINT, () => this.saveChanges());
    this.hostInputs.setEnabled(true);
    api.actionEmitter.on(RoomActions.RESET_ROOM, () => {
      this.reset();
      this.save();
    });
    void this.load();
  }

  override unmount(): void {
    this.hostInputs.setEnabled(false);
    this.crop.close();
    super.unmount();
  }

  override onEnterFocus(): void {
    void this.load();
  }

  override onExitFocus(): void {
    this.updateEditing();
    this.api.viewUtils.enableControls();
  }

  override onChangeMode(): void {
    this.updateEditing();
  }

  override onUpdate({ deltaTime }: LifecyclePayload): void {
    if (this.isEditing()) this.controller.update();
    this.savePoll?.update(deltaTime);
  }

  save(): void {
    if (!this.state.isLoaded) {
      log.error('attepting to save crop before the mesh crop box has been initialized', this.evaluated);
      return;
    }
    if (!this.controller.maybeGetMasterTransform(this.evaluated)) {
      log.error('attepting to save crop before a master transform has been set', this.evaluated);
      return;
    }
    if (this.api.composerFlags.editCopyMode) return;
    const record = JSON.stringify({
      shape: this.shape,
      // Despite the key, this is the id of the space.
      mapid: this.api.space.spaceID,
      time: Date.now(),
      transform: toMatrixElements(this.evaluated),
    });
    this.crop.save(record, () => {
      this.logEvent(CropConstants.ANALYTICS_SAVE);
      if (!this.hasCropData) this.logEvent(CropConstants.ANALYTICS_FIRST_SAVE);
      this.hasCropData = true;
    });
  }

  undo(): void {
    if (this.state.isLoaded) this.controller.undo();
    this.logEvent(CropConstants.ANALYTICS_UNDO);
  }

  reset(): void {
    if (this.state.isLoaded) this.controller.onReset();
    // After the reset, whose undo push clears the flag.
    this.setState({ initial: true });
    this.logEvent(CropConstants.ANALYTICS_RESET);
  }

  toggleSaveAsPanel(): void {
    this.setState({ saveAsPanelActive: !this.state.saveAsPanelActive });
  }

  /** Asks the backend for a new capture asset of the cropped mesh, at most once per mount. */
  startProcessing({ name, vertexBudget, textureLevel }: ProcessingOptions): void {
    if (this.state.hasStartedReprocessing || !this.controller.maybeGetMasterTransform(this.evaluated)) return;
    const cropTransform = toMatrixElements(this.evaluated);
    void this.client.createCaptureAssetForSpace(
      name,
      JSON.stringify({ cropTransform, vertexBudget, textureSize: textureLevel }),
    );
    this.setState({ hasStartedReprocessing: true });
  }

  /** The crop camera replaces the view's controls while the box is edited. */
  updateCameraControls(): void {
    if (this.isEditing()) this.api.viewUtils.disableControls();
  }

  isManuallyTransformingCamera(): boolean {
    return !this.api.viewUtils.isControlsEnabled();
  }

  /** Writing an unchanged box again could undo the crop of another editor. */
  private saveChanges(): void {
    if (this.crop.isDirty) this.save();
  }

  /** Shows the crop as it is stored now, unless the box has unsaved changes. */
  private async load(): Promise<void> {
    const loading = this.crop.load((record) => this.start(parseCropRecord(record)));
    // Unsaved changes stay, so nothing is read.
    this.setState({ isLoaded: this.crop.isDirty });
    this.updateEditing();
    await loading;
    this.setState({ isLoaded: true });
    if (!this.isFocused) return;
    if (this.shape === 'AUTO') {
      this.shape = 'BOX';
      this.controller.setTransform(this.evaluated);
    }
    this.updateEditing();
  }

  private async start(record: CropRecord | null): Promise<void> {
    const { space } = this.api;
    const parentCrop = space.hasRemixParentCropTransform?.()
      ? space.getRemixParentCropTransform?.(new Transform())
      : null;
    this.shape = record?.shape ?? 'BOX';
    this.hasCropData = record !== null;
    if (record) this.evaluated.copy(record.transform);
    const crop = this.shape === 'BOX' ? record?.transform : null;
    await this.controller.initialize(crop ?? null, parentCrop ?? null);
  }

  /** Until the crop has been read there is nothing to frame or drag, and the view keeps its own controls. */
  private isEditing(): boolean {
    return this.state.isLoaded && this.isFocused && this.mode === ExtensionModes.Edit;
  }

  private updateEditing(): void {
    const isEditing = this.isEditing();
    if (isEditing) {
      this.controller.show();
      this.updateCameraControls();
      this.selection.makeCropVisualUpdate();
    } else {
      this.selection.endGestures();
      this.controller.hide();
      if (this.isFocused) this.api.viewUtils.enableControls();
    }
    this.gestures.setEnabled(isEditing);
    this.api.space.setCropVisible?.(isEditing);
  }

  private preview({ shape }: CropMutation): void {
    shape.getTransform(this.evaluated);
    this.api.space.updateCrop?.(this.evaluated);
  }

  private markChanged(): void {
    if (!this.state.isLoaded) return;
    this.crop.isDirty = true;
    if (this.savePoll) this.savePoll.makeDirty();
    else this.api.space.makeRepublishable();
  }

  private logEvent(name: string): void {
    const { spaceID, remixParentID } = this.api.space;
    this.api.analytics.logEvent(name, { space: spaceID, remixParentID });
  }
}
