import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { Box3, log, Transform, Vector3 } from '#/runtime';
import { CropBoxVisualPresentation, VISUAL_SIDES } from './CropBoxVisualPresentation';
import { CropCamera } from './CropCamera';
import { CropConstants } from './CropConstants';
import {
  type CropEventEmitter,
  CropEvents,
  type CropMutation,
  type FaceSelection,
  type UndoEntry,
} from './CropEvents';

/** The fallback box, used while the space's extent is unknown. */
export const createFallbackBox = (): Transform =>
  Transform.fromUniformScale(CropConstants.SHAPE_SCALE_WHEN_BOUNDING_BOX_FAILS_TO_CALCULATE);

interface Host {
  readonly api: ExtensionAPI;
  isManuallyTransformingCamera(): boolean;
}

/** Keeps the settled box and its undo stack, and has the box visuals and the crop camera follow it. */
export class CropBoxVisualController {
  private readonly visuals: CropBoxVisualPresentation;
  private readonly camera: CropCamera;
  private readonly box = createFallbackBox();
  private readonly undoStack: UndoEntry[] = [];
  private isBoxValid = false;
  private resetBox: Transform | null = null;
  private faceSelection: FaceSelection | null = null;
  private isChanging = false;

  constructor(
    private readonly events: CropEventEmitter,
    private readonly extension: Host,
  ) {
    this.visuals = new CropBoxVisualPresentation(extension.api.scene);
    this.camera = new CropCamera(extension.api.viewUtils, this.box);
    events.on(CropEvents.CAMERA_ORBIT, ({ theta, phi }) => this.camera.orbit(theta, phi));
    events.on(CropEvents.CAMERA_ZOOM, (factor) => this.camera.zoom(factor));
    events.on(CropEvents.CAMERA_ROTATE_COMPLETE, () => this.camera.updateTarget());
    events.on(CropEvents.FACE_CHANGED, (selection) => {
      this.faceSelection = selection;
      this.highlight(false);
    });
    events.on(CropEvents.OBJECT_CHANGED, (box) => {
      if (!box) this.faceSelection = null;
      this.highlight(box !== null);
    });
    events.on(CropEvents.CROP_MUTATION_UPDATED, (mutation) => {
      if (!this.isChanging) this.camera.hold();
      this.isChanging = true;
      this.followMutation(mutation);
    });
    events.on(CropEvents.CROP_MUTATION_COMPLETED, (mutation) => {
      this.isChanging = false;
      this.followMutation(mutation);
      this.push(this.box);
      this.camera.flyToBox();
    });
    events.on(CropEvents.CROP_VISUAL_UPDATE, (transform) => {
      this.box.copy(transform);
      this.onBoxChanged();
      this.camera.flyToBox();
    });
  }

  /** Starts from `crop`, or else from the reset box: the parent's crop in a remix, otherwise the whole space. */
  async initialize(crop: Transform | null, parentCrop: Transform | null): Promise<void> {
    this.resetBox ??= parentCrop?.clone() ?? (await this.getSpaceBounds());
    // What another editor has saved cannot be undone here.
    this.undoStack.length = 0;
    this.setTransform(crop ?? this.resetBox);
    this.visuals.makeReadyToShow();
  }

  /** Copies the settled box into `out`. Returns null until there is one. */
  maybeGetMasterTransform(out: Transform): Transform | null {
    return this.isBoxValid ? out.copy(this.box) : null;
  }

  /** Shows the box. Its camera controls the view until `hide`. */
  show(): void {
    this.visuals.show();
    this.camera.enter();
  }

  hide(): void {
    this.visuals.hide();
    this.camera.leave();
  }

  /** Advances the crop camera by one frame. */
  update(): void {
    this.camera.update(this.extension.isManuallyTransformingCamera());
  }

  /** The start box cannot be undone. */
  undo(): void {
    const previous = this.undoStack.at(-2);
    if (!previous) return;
    this.undoStack.pop();
    this.events.emit(CropEvents.CROP_UNDO_PUSHED, this.undoStack);
    this.events.emit(CropEvents.CROP_MUTATION_SET, previous.transform.clone());
  }

  onReset(): void {
    if (this.resetBox) this.setTransform(this.resetBox);
  }

  /** Replaces the box as one undoable step. */
  setTransform(transform: Transform): void {
    this.push(transform);
    this.events.emit(CropEvents.CROP_MUTATION_SET, transform.clone());
  }

  private async getSpaceBounds(): Promise<Transform> {
    const [geometry] = await this.extension.api.space.getCollisionGeometry();
    geometry?.computeBoundingBox();
    const bounds = geometry?.boundingBox ?? new Box3();
    if (bounds.isEmpty()) {
      log.error('Space has no low poly mesh to calculate a bounding box from');
      return createFallbackBox();
    }
    const box = Transform.fromPosition(bounds.getCenter(new Vector3()));
    // A flat mesh would give a box that has no inverse.
    bounds.getSize(box.scale).clampScalar(CropConstants.SHAPE_MIN_SCALE, Number.POSITIVE_INFINITY);
    return box;
  }

  private push(transform: Transform): void {
    this.undoStack.push({ transform: transform.clone() });
    this.events.emit(CropEvents.CROP_UNDO_PUSHED, this.undoStack);
  }

  private followMutation({ shape }: CropMutation): void {
    shape.getTransform(this.box);
    this.camera.updateBoxYaw();
    this.onBoxChanged();
  }

  private onBoxChanged(): void {
    this.isBoxValid = true;
    this.visuals.updateVisual(this.box);
  }

  private highlight(isWholeBox: boolean): void {
    const { face, isDirectionSelected } = this.faceSelection ?? {};
    this.visuals.deselectAll();
    VISUAL_SIDES.forEach(({ directionIndex, sideIndex }, side) => {
      const isSelected = isDirectionSelected
        ? face?.directionIndex === directionIndex
        : face?.sideIndex === sideIndex;
      if (isWholeBox || isSelected) this.visuals.appendSideToSelection(side, isWholeBox);
    });
  }
}
