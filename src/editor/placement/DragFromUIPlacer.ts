import { type Entity, LifecycleInputs, Transform } from '#/runtime';
import type { ExtensionBase } from '../contract/ExtensionBase';
import { ListenerManager } from '../gestures/ListenerManager';
import { type CatalogItem, cloneAndPlaceEntity, type PlaceCallback } from './cloneAndPlaceEntity';
import {
  type DragEndType,
  DragEndTypes,
  type DragFromUICallbacks,
  DragFromUIController,
} from './DragFromUIController';
import type { DragFromUIDragManager } from './DragFromUIDragManager';

type ButtonCallbacks = Omit<DragFromUICallbacks, 'onDragContinue' | 'onDragMove'>;
type PlacerCallbacks = Omit<DragFromUICallbacks, 'onDragMove'> & { onPlace?: PlaceCallback };

/** Places objects that the user drags out of panel buttons. Call `setEntity` when a drag begins. */
export class DragFromUIPlacer {
  private readonly controllers = new Map<string, DragFromUIController>();
  private readonly listeners: ListenerManager;
  private draggedEntity: Entity | null = null;

  constructor(
    private readonly extension: Pick<ExtensionBase, 'api' | 'canvas' | 'camera'>,
    public preview: Entity | null,
    private readonly dragManager: DragFromUIDragManager,
    private readonly callbacks: PlacerCallbacks = {},
  ) {
    this.listeners = new ListenerManager(extension.api.inputEmitter).registerListener(
      LifecycleInputs.UPDATE,
      ({ deltaTime }) => dragManager.update(deltaTime),
    );
  }

  /** Returns the controller of one button. The given callbacks replace its earlier ones and run after the placer's. */
  getOrCreate(key: string, callbacks: ButtonCallbacks = {}): DragFromUIController {
    let controller = this.controllers.get(key);
    if (!controller) {
      controller = new DragFromUIController(this.extension, {
        onDragContinue: this.callbacks.onDragContinue,
        onDragMove: (x, y, camera) => this.dragManager.raycast(x, y, camera),
      });
      this.controllers.set(key, controller);
    }
    const config = controller.config();
    config.onDragMaybe = () => {
      this.callbacks.onDragMaybe?.();
      callbacks.onDragMaybe?.();
    };
    config.onDragBegin = (isMouse) => {
      this.beginDrag(isMouse);
      callbacks.onDragBegin?.(isMouse);
    };
    config.onDragEnd = (type) => {
      this.endDrag(type);
      callbacks.onDragEnd?.(type);
    };
    return controller;
  }

  /** Starts dragging a copy of the preview. With null, ends the drag and leaves the copy where it landed. */
  setEntity(preview: Entity | null, item?: CatalogItem | null): void {
    this.preview = preview;
    if (preview) {
      this.draggedEntity = cloneAndPlaceEntity(preview, item?.animations);
      this.draggedEntity.transform().setTransform(new Transform());
      this.dragManager.startDragging(this.draggedEntity);
    } else if (this.draggedEntity) {
      this.dragManager.endDragging();
      this.draggedEntity = null;
    }
  }

  /** Ends a press or drag in progress as Canceled. */
  cancelDrag(): void {
    for (const controller of this.controllers.values()) controller.getOnPressProps().onPressCancel();
  }

  setEnabled(enabled: boolean): void {
    this.listeners.setEnabled(enabled);
  }

  /** There is no gesture rotation to clear; this keeps the placers interchangeable. */
  reset(): void {}

  unmount(): void {
    this.dragManager.unmount();
  }

  private beginDrag(isMouse: boolean): void {
    this.callbacks.onDragBegin?.(isMouse);
    this.dragManager.setUsingTouch(!isMouse);
    if (this.draggedEntity) this.dragManager.startDragging(this.draggedEntity);
  }

  private endDrag(type: DragEndType): void {
    this.callbacks.onDragEnd?.(type);
    const entity = this.draggedEntity;
    if (!entity || type === DragEndTypes.Ignored) return;
    this.dragManager.endDragging();
    this.draggedEntity = null;
    if (type === DragEndTypes.Canceled) entity.tryRemove();
    else if (entity.tryGetScene()) this.callbacks.onPlace?.(entity);
  }
}
