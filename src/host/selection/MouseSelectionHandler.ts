import {
  type Camera,
  type Entity,
  HardwareInputs,
  type LocalLayerSimulator,
  MouseCodes,
  type Scene,
  Vector2,
  WebEventInputs,
} from '#/runtime';
import type { Caster } from '../casting/Caster';
import { BaseSelectionHandler, type Canvas, type SelectionAPI } from './BaseSelectionHandler';
import { type FocusMode, type HoverPayload, SelectionEvents } from './events';

interface MouseEvent {
  x: number;
  y: number;
  /** The buttons currently held. */
  buttons: number;
}

/** Selects and drags with the primary button, and reports hovering. */
export class MouseSelectionHandler extends BaseSelectionHandler {
  private readonly position = new Vector2();
  private readonly delta = new Vector2();
  private hoverEntity: Entity | null = null;
  /** The button that owns the gesture. */
  private button: 'none' | 'primary' | 'other' = 'none';
  private hasMouse = false;

  constructor(caster: Pick<Caster, 'cast'>, layerSimulator: Pick<LocalLayerSimulator, 'emit'>) {
    super(caster, layerSimulator, 'MOUSE');
  }

  mount(api: SelectionAPI, scene: Scene, camera: Camera, canvas: Canvas): void {
    this.mountInternal(api, scene, camera, canvas);
    // After the listener above, so that the new camera is in place.
    for (const [input, listener] of this.listeners) api.inputEmitter.on<string, MouseEvent>(input, listener);
    this.refreshHover();
    this.reset();
  }

  unmount(api: SelectionAPI): void {
    this.unmountInternal(api);
    for (const [input, listener] of this.listeners)
      api.inputEmitter.remove<string, MouseEvent>(input, listener);
  }

  override reset(): void {
    super.reset();
    this.hoverEntity = null;
    this.button = 'none';
  }

  /** True from the first button press on. */
  usingMouse(): boolean {
    return this.hasMouse;
  }

  protected override setFocusMode(mode: FocusMode): void {
    if (mode === this.focusMode) return;
    super.setFocusMode(mode);
    if (!this.isMounted) return;
    if (mode === 'PASSIVE') this.hover(this.position);
    else if (mode === 'CAMERA') this.setHoverEntity(null);
  }

  protected override select(entity: Entity | null, pointerPosition: Vector2 | null): void {
    super.select(entity, pointerPosition);
    if (this.isMounted) this.setHoverEntity(entity ?? this.tryGetEntityAtScreenPosition(this.position, true));
  }

  private readonly onDown = (event: MouseEvent): void => {
    this.hasMouse = true;
    if (this.button !== 'none') return;
    if (isPrimaryHeld(event)) {
      this.button = 'primary';
      this.position.copy(event);
      this.delta.set(0, 0);
      this.handlePointerDown(this.position);
    } else {
      this.button = 'other';
      this.setFocusMode('CAMERA');
    }
  };

  private readonly onMove = (event: MouseEvent): void => {
    if (event.buttons === MouseCodes.NO_BUTTON) {
      this.hover(event);
    } else if (this.button === 'primary' && isPrimaryHeld(event)) {
      this.movePointer(event);
      this.handlePointerMove(this.position, this.delta);
    }
  };

  private readonly onUp = (event: MouseEvent): void => {
    if (this.button === 'primary' && !isPrimaryHeld(event)) {
      this.movePointer(event);
      this.handlePointerUp(this.position, this.delta, 1);
      this.button = 'none';
    } else if (this.button === 'other' && event.buttons === MouseCodes.NO_BUTTON) {
      this.setPointerUpFocusMode();
      this.button = 'none';
    }
  };

  private readonly onOut = (): void => this.setFocusPaused(true);

  /** Button changes outside the view were not reported. */
  private readonly onEnter = (event: MouseEvent): void => {
    this.setFocusPaused(false);
    if (this.button === 'primary' && isPrimaryHeld(event)) this.onMove(event);
    else this.onUp(event);
  };

  private readonly refreshHover = (): void => {
    if (this.hasMouse) this.hover(this.position);
  };

  private readonly listeners = [
    [WebEventInputs.MOUSE_DOWN, this.onDown],
    [WebEventInputs.MOUSE_MOVE, this.onMove],
    [WebEventInputs.MOUSE_UP, this.onUp],
    [WebEventInputs.MOUSE_OUT, this.onOut],
    [WebEventInputs.MOUSE_ENTER, this.onEnter],
    [HardwareInputs.VIEWPORT_UPDATED, this.refreshHover],
  ] as const;

  private movePointer(event: MouseEvent): void {
    this.delta.subVectors(event, this.position);
    this.position.copy(event);
  }

  private hover({ x, y }: { x: number; y: number }): void {
    if (this.focusMode !== 'UNFOCUSED' && this.focusMode !== 'PASSIVE') return;
    this.position.set(x, y);
    const entity = this.tryRaycastOnSelectedEntity(this.position)
      ? this.selectedEntity
      : this.tryGetEntityAtScreenPosition(this.position, true);
    if (entity !== this.hoverEntity) this.setHoverEntity(entity);
  }

  private setHoverEntity(hoverEntity: Entity | null): void {
    this.hoverEntity = hoverEntity;
    const payload: HoverPayload = {
      hoverEntity,
      selectedEntity: this.selectedEntity,
      isEntityExcluded: this.isEntityExcluded(hoverEntity),
    };
    this.emit(SelectionEvents.HOVER_ENTITY_CHANGED, payload);
  }
}

function isPrimaryHeld({ buttons }: MouseEvent): boolean {
  return (buttons & MouseCodes.PRIMARY) !== 0;
}
