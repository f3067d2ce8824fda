import {
  type Camera,
  type LocalLayerSimulator,
  type Scene,
  Vector2,
  Vector3,
  WebEventInputs,
} from '#/runtime';
import type { Caster } from '../casting/Caster';
import type { TouchArgs } from '../types';
import {
  BaseSelectionHandler,
  type Canvas,
  DRAG_DISPLACEMENT_THRESHOLD_SQ,
  type SelectionAPI,
} from './BaseSelectionHandler';
import { EntityManipulationEvents, type TouchPair, type TwoTouchDragPayload } from './events';

type TouchEvent = Pick<TouchArgs, 'maxTouches'> & { touches: ReadonlyArray<{ x: number; y: number }> };

/** If the change in finger distance jumps by more than this, a touch was misidentified. */
const JUMP_THRESHOLD = 0.1;
const ORIGIN = { x: 0, y: 0 };

/** Selects, drags and rotates with one or two fingers. */
export class TouchSelectionHandler extends BaseSelectionHandler {
  // The first finger.
  private readonly position = new Vector2();
  private readonly delta = new Vector2();

  private lastEvent: TouchEvent | null = null;
  private skipsNextMove = false;
  /** Whether two fingers hold the selected entity. */
  private twoTouchState: 'no' | 'maybe' | 'yes' = 'no';
  private hasTwoTouchDragStarted = false;
  private previousSpacing = 0;
  private previousSpacingChange = 0;
  private readonly twoTouchPoint = new Vector3();

  constructor(caster: Pick<Caster, 'cast'>, layerSimulator: Pick<LocalLayerSimulator, 'emit'>) {
    super(caster, layerSimulator, 'TOUCH');
  }

  mount(api: SelectionAPI, scene: Scene, camera: Camera, canvas: Canvas): void {
    this.mountInternal(api, scene, camera, canvas);
    api.inputEmitter.on(WebEventInputs.TOUCH_START, this.onTouchStart);
    api.inputEmitter.on(WebEventInputs.TOUCH_MOVE, this.onTouchMove);
    api.inputEmitter.on(WebEventInputs.TOUCH_END, this.onTouchEnd);
    this.reset();
  }

  /** Keeps the selection. */
  unmount(api: SelectionAPI): void {
    this.unmountInternal(api);
    api.inputEmitter.remove(WebEventInputs.TOUCH_START, this.onTouchStart);
    api.inputEmitter.remove(WebEventInputs.TOUCH_MOVE, this.onTouchMove);
    api.inputEmitter.remove(WebEventInputs.TOUCH_END, this.onTouchEnd);
  }

  override reset(): void {
    super.reset();
    this.lastEvent = null;
    this.skipsNextMove = false;
    this.twoTouchState = 'no';
    this.hasTwoTouchDragStarted = false;
    this.previousSpacing = 0;
    this.previousSpacingChange = 0;
  }

  private readonly onTouchStart = (event: TouchEvent): void => {
    const count = event.touches.length;
    // Fingers that land together arrive in one event.
    const isNewGesture = !this.lastEvent?.touches.length;
    if (count === 1 || (isNewGesture && count > 1)) this.startOneTouch(event);
    if (count === 2 || (isNewGesture && count > 2)) this.startTwoTouches(event);
    this.lastEvent = event;
  };

  private readonly onTouchMove = (event: TouchEvent): void => {
    const count = event.touches.length;
    if (count === 1) this.moveOneTouch(event);
    else if (count === 2) this.moveTwoTouches(event);
    this.lastEvent = event;
  };

  private readonly onTouchEnd = (event: TouchEvent): void => {
    const count = event.touches.length;
    if (count === 1) this.resumeOneTouch();
    else if (count === 0) this.endTouches(event);
    this.lastEvent = event;
  };

  private startOneTouch({ touches: [touch = ORIGIN] }: TouchEvent): void {
    this.placePointer(touch);
    this.skipsNextMove = false;
    this.handlePointerDown(this.position);
    if (!this.selectedEntity) this.twoTouchState = 'no';
    else this.twoTouchState = this.focusedEntity === this.selectedEntity ? 'yes' : 'maybe';
  }

  private moveOneTouch({ touches: [touch = ORIGIN] }: TouchEvent): void {
    this.delta.subVectors(touch, this.position);
    this.position.copy(touch);
    if (this.skipsNextMove) this.skipsNextMove = false;
    else this.handlePointerMove(this.position, this.delta);
  }

  /** One finger is left, perhaps the other one, so its first move only sets its position. */
  private resumeOneTouch(): void {
    this.skipsNextMove = true;
    // Lifting the last finger of a two-finger drag is not a tap.
    if (this.twoTouchState === 'yes') {
      this.dragDisplacementSqMax = Math.max(this.dragDisplacementSqMax, DRAG_DISPLACEMENT_THRESHOLD_SQ);
    }
  }

  private startTwoTouches({ touches: [first = ORIGIN, second = ORIGIN] }: TouchEvent): void {
    if (this.twoTouchState !== 'maybe') return;
    if (this.focusMode === 'CAMERA') {
      this.twoTouchState = 'no';
    } else if (this.tryRectangleRaycastOnSelectedEntity(first.x, second.x, first.y, second.y)) {
      this.setFocusMode('ACTIVE_UNSURE');
      this.twoTouchState = 'yes';
      this.focusedEntity = this.selectedEntity;
      this.placePointer(first);
    } else {
      this.twoTouchState = 'no';
      this.setFocusMode('CAMERA');
    }
  }

  private moveTwoTouches(event: TouchEvent): void {
    if (this.twoTouchState !== 'yes') return;
    const { TWO_TOUCH_DRAG_START, TWO_TOUCH_DRAG_MOVE } = EntityManipulationEvents;
    if (!this.hasTwoTouchDragStarted) {
      this.emitTwoTouchDrag(TWO_TOUCH_DRAG_START, event);
      this.hasTwoTouchDragStarted = true;
    } else if (!this.hasJumped(event)) {
      this.emitTwoTouchDrag(TWO_TOUCH_DRAG_MOVE, event);
    }
  }

  private hasJumped({ touches: [first = ORIGIN, second = ORIGIN] }: TouchEvent): boolean {
    const spacing = Math.hypot(second.x - first.x, second.y - first.y);
    const change = spacing - this.previousSpacing;
    const hasJumped = Math.abs(change - this.previousSpacingChange) >= JUMP_THRESHOLD;
    this.previousSpacing = spacing;
    this.previousSpacingChange = change;
    return hasJumped;
  }

  private endTouches(event: TouchEvent): void {
    this.placePointer(this.position);
    this.handlePointerUp(this.position, this.delta, event.maxTouches);
    if (this.hasTwoTouchDragStarted) {
      this.emitTwoTouchDrag(EntityManipulationEvents.TWO_TOUCH_DRAG_END, event);
    }
    this.hasTwoTouchDragStarted = false;
    this.twoTouchState = 'no';
  }

  private placePointer(point: { x: number; y: number }): void {
    this.position.copy(point);
    this.delta.set(0, 0);
  }

  private emitTwoTouchDrag(event: string, touchEvent: TouchEvent): void {
    this.emitWithSelection(event, (): TwoTouchDragPayload => {
      const prevTouches = pairOf(this.lastEvent ?? touchEvent);
      return {
        selectedEntity: this.selectedEntity,
        touches: touchEvent.touches.length ? pairOf(touchEvent) : prevTouches,
        prevTouches,
        lastKnownPoint: this.lastHitPoint(this.twoTouchPoint),
      };
    });
  }
}

/** A single finger is used for both. */
function pairOf({ touches: [first = ORIGIN, second = first] }: TouchEvent): TouchPair {
  return { x0: first.x, y0: first.y, x1: second.x, y1: second.y };
}
