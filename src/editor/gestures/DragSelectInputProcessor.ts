import { DragDisplacementHelper, type PointerIdentifier } from '#/host/manipulation/DragDisplacementHelper';
import {
  DragDisplacementConstants,
  type DragDisplacementThresholdType,
  DragDisplacementThresholdTypes,
  getDragDisplacementThresholdSq,
} from '#/host/manipulation/dragThresholds';
import type { MousePayload, PointerPayload, TouchArgs, TouchPoint } from '#/host/types';
import { Emitter } from '#/platform/events/Emitter';
import { LifecycleInputs, type LifecyclePayload, WebEventInputs } from '#/runtime';
import { ListenerManager, type Subscribable } from './ListenerManager';

/** In seconds. @public */
export const DETAULT_DRAG_DURATION_THREHOLD = 0.06;
/** @public */
export const DEFAULT_DRAG_DISPLACEMENT_THRESHOLD_TYPE =
  DragDisplacementThresholdTypes.NormalizedScreenCoordinates;

export interface DragSelectConfig {
  /** How long a press must last before it can be a drag, in seconds. */
  dragDurationThreshold: number;
  dragDisplacementThresholdType: DragDisplacementThresholdType;
  /** The `MouseCodes` bit to follow. Without one the mouse is ignored. */
  mouseButton?: number;
  /** The exact number of fingers to follow. Without one touches are ignored. */
  touchCount?: number;
}

export function createDefaultDragSelectConfig(): DragSelectConfig {
  return {
    dragDurationThreshold: DETAULT_DRAG_DURATION_THREHOLD,
    dragDisplacementThresholdType: DEFAULT_DRAG_DISPLACEMENT_THRESHOLD_TYPE,
  };
}

/** The mouse or the first finger. The object is reused between events: copy what you keep. */
export interface PointerArgs extends PointerPayload {
  maxPointers: number;
}

/** Fills `out` from the event's first finger, which must exist. @public */
export function touchArgsToPointerArgs(event: TouchArgs, out: Partial<PointerArgs>): PointerArgs {
  return fill(out, event.touches[0] as TouchPoint, event.getCamera, event.maxTouches);
}

/** @public */
export function mouseArgsToPointerArgs(event: MousePayload, out: Partial<PointerArgs>): PointerArgs {
  return fill(out, event, event.getCamera, 1);
}

function fill(
  out: Partial<PointerArgs>,
  { x, y, getRay }: Pick<PointerPayload, 'x' | 'y' | 'getRay'>,
  getCamera: PointerArgs['getCamera'],
  maxPointers: number,
): PointerArgs {
  out.x = x;
  out.y = y;
  out.getRay = getRay;
  out.getCamera = getCamera;
  out.maxPointers = maxPointers;
  return out as PointerArgs;
}

type Listener<Event> = (event: Event) => void;
type DragListener<Event> = (event: Event, previous: Event) => void;

/** Reports the gestures of one input device. */
type GestureEmitter<Event> = Emitter<{
  down: [event: Event];
  drag: [event: Event, previous: Event];
  dragEnd: [event: Event];
  select: [event: Event];
}>;

const IDLE = Number.NEGATIVE_INFINITY;
const NO_POINTERS: readonly PointerIdentifier[] = [];
const { POINTER_IDENTIFIER } = DragDisplacementConstants;

/**
 * Distinguishes taps from drags for one mouse button and one finger count. A gesture is a drag once it exceeds both
 * the duration and the displacement threshold; otherwise it ends as a select. Starts disabled.
 */
export class DragSelectInputProcessor {
  readonly config: DragSelectConfig;

  private readonly inputs: ListenerManager;
  private readonly mouse: GestureEmitter<MousePayload> = new Emitter();
  private readonly touch: GestureEmitter<TouchArgs> = new Emitter();
  private readonly starts = new DragDisplacementHelper();
  private readonly identifiers: PointerIdentifier[] = [];
  private readonly thresholdSq: number;

  /** Frame time since the press, in seconds. */
  private duration = IDLE;
  private maxDisplacementSq = IDLE;
  private dragCount = 0;
  private isUsingMouse = false;
  private isTouchDragValid = false;
  private isTouchSelectValid = false;
  private wasSelection = true;
  private previousMouse: MousePayload | null = null;
  private previousTouch: TouchArgs | null = null;

  constructor(emitter: Subscribable, config: Partial<DragSelectConfig> = {}) {
    this.config = { ...createDefaultDragSelectConfig(), ...config };
    this.thresholdSq = getDragDisplacementThresholdSq(
      this.config.dragDisplacementThresholdType || DEFAULT_DRAG_DISPLACEMENT_THRESHOLD_TYPE,
    );
    this.inputs = new ListenerManager(emitter)
      .registerListener(WebEventInputs.MOUSE_DOWN, this.handleMouseDown)
      .registerListener(WebEventInputs.MOUSE_MOVE, this.handleMouseMove)
      .registerListener(WebEventInputs.MOUSE_UP, this.handleMouseUp)
      .registerListener(WebEventInputs.MOUSE_ENTER, this.handleMouseEnter)
      .registerListener(WebEventInputs.TOUCH_START, this.handleFingerChange)
      .registerListener(WebEventInputs.TOUCH_END, this.handleFingerChange)
      .registerListener(WebEventInputs.TOUCH_MOVE, this.handleTouchMove)
      .registerListener(LifecycleInputs.UPDATE, this.handleUpdate);
  }

  /** Disabling abandons a gesture in progress without an end event. */
  setEnabled(enabled: boolean): void {
    if (enabled === this.inputs.isEnabled()) return;
    if (enabled) this.reset();
    this.inputs.setEnabled(enabled);
  }

  onMouseDrag(listener: DragListener<MousePayload>): void {
    this.mouse.on('drag', listener);
  }

  onMouseDragEnd(listener: Listener<MousePayload>): void {
    this.mouse.on('dragEnd', listener);
  }

  onMouseSelect(listener: Listener<MousePayload>): void {
    this.mouse.on('select', listener);
  }

  onTouchDrag(listener: DragListener<TouchArgs>): void {
    this.touch.on('drag', listener);
  }

  onTouchDragEnd(listener: Listener<TouchArgs>): void {
    this.touch.on('dragEnd', listener);
  }

  onTouchSelect(listener: Listener<TouchArgs>): void {
    this.touch.on('select', listener);
  }

  onPointerDrag(listener: DragListener<PointerArgs>): void {
    const args = {};
    const previousArgs = {};
    this.onTouchDrag((event, previous) =>
      listener(touchArgsToPointerArgs(event, args), touchArgsToPointerArgs(previous, previousArgs)),
    );
    this.onMouseDrag((event, previous) =>
      listener(mouseArgsToPointerArgs(event, args), mouseArgsToPointerArgs(previous, previousArgs)),
    );
  }

  onPointerDragEnd(listener: Listener<PointerArgs>): void {
    this.onPointerEnd('dragEnd', listener);
  }

  onPointerSelect(listener: Listener<PointerArgs>): void {
    this.onPointerEnd('select', listener);
  }

  onInitialPointerDown(listener: Listener<PointerArgs>): void {
    const args = {};
    this.touch.on('down', (event) => listener(touchArgsToPointerArgs(event, args)));
    this.mouse.on('down', (event) => listener(mouseArgsToPointerArgs(event, args)));
  }

  isSelecting(): boolean {
    return (
      this.isInProgress() && !this.hasPassedThresholds() && (this.isTouchSelectValid || this.isUsingMouse)
    );
  }

  isDragging(): boolean {
    return this.hasPassedThresholds() && (this.isTouchDragValid || this.isUsingMouse);
  }

  /** True while a drag has the wrong number of fingers. */
  isDraggingPaused(): boolean {
    return this.hasPassedThresholds() && !this.isDragging();
  }

  /** True inside the listeners of a drag's first event. */
  isFirstDrag(): boolean {
    return this.dragCount === 1;
  }

  isPreviousGestureASelection(): boolean {
    return this.wasSelection;
  }

  private onPointerEnd(kind: 'dragEnd' | 'select', listener: Listener<PointerArgs>): void {
    const args = {};
    // The ending touch event has no fingers left, so the one before it supplies the position.
    this.touch.on(kind, () => {
      if (this.previousTouch?.touches.length) listener(touchArgsToPointerArgs(this.previousTouch, args));
    });
    this.mouse.on(kind, (event) => listener(mouseArgsToPointerArgs(event, args)));
  }

  private readonly handleUpdate = ({ deltaTime }: LifecyclePayload): void => {
    this.duration += deltaTime;
  };

  private readonly handleMouseDown = (event: MousePayload): void => {
    this.isUsingMouse = true;
    if (!this.isButtonDown(event)) return;
    const wasInProgress = this.isInProgress();
    this.raiseTo(0, 0);
    this.starts.maybeSetInitialPointer(event, POINTER_IDENTIFIER);
    this.previousMouse = event;
    if (!wasInProgress) this.mouse.emit('down', event);
  };

  private readonly handleMouseMove = (event: MousePayload): void => {
    if (this.isButtonDown(event)) {
      this.raiseTo(IDLE, this.starts.getDragDispacementSq(event, POINTER_IDENTIFIER));
      if (this.isDragging()) this.emitDrag(this.mouse, event, this.previousMouse ?? event);
    }
    this.previousMouse = event;
  };

  private readonly handleMouseUp = (event: MousePayload): void => {
    if (!this.config.mouseButton || this.isButtonDown(event)) return;
    if (this.isSelecting()) this.emitSelect(this.mouse, event);
    else if (this.isDragging()) this.emitDragEnd(this.mouse, event);
    this.reset();
  };

  private readonly handleMouseEnter = (event: MousePayload): void => {
    if (!this.config.mouseButton) return;
    if (this.isButtonDown(event)) {
      // A press that comes from outside the view is never a click.
      this.duration = this.config.dragDurationThreshold;
      this.maxDisplacementSq = this.thresholdSq;
      return;
    }
    if (this.isDragging()) this.emitDragEnd(this.mouse, event);
    this.reset();
  };

  private readonly handleFingerChange = (event: TouchArgs): void => {
    const wasInProgress = this.isInProgress();
    this.trackStarts(event.touches);
    const { touchCount, dragDurationThreshold } = this.config;
    if (!touchCount) return;
    this.isUsingMouse = false;
    this.previousTouch ??= event;
    this.isTouchSelectValid = event.maxTouches === touchCount;

    const fingers = event.touches.length;
    if (fingers === 0) {
      if (this.isSelecting()) this.emitSelect(this.touch, event);
      else if (this.hasPassedThresholds()) this.emitDragEnd(this.touch, event);
      this.reset();
    } else if (fingers === touchCount) {
      this.raiseTo(0, 0);
    } else if (fingers > touchCount) {
      this.raiseTo(dragDurationThreshold, this.thresholdSq);
    }
    this.previousTouch = event;
    if (!wasInProgress && this.isInProgress()) this.touch.emit('down', event);
  };

  private readonly handleTouchMove = (event: TouchArgs): void => {
    const { touchCount, dragDurationThreshold } = this.config;
    if (!touchCount) return;
    const previous = this.previousTouch ?? event;
    for (const touch of event.touches) {
      this.raiseTo(IDLE, this.starts.getDragDispacementSq(touch, touch.identifier));
    }
    this.isTouchDragValid = event.touches.length === touchCount && previous.touches.length === touchCount;
    if (this.isTouchDragValid) {
      if (this.isDragging()) this.emitDrag(this.touch, event, previous);
    } else if (event.touches.length > touchCount) {
      this.raiseTo(dragDurationThreshold, this.thresholdSq);
    }
    this.previousTouch = event;
  };

  private trackStarts(touches: readonly TouchPoint[]): void {
    const { identifiers, starts } = this;
    identifiers.length = 0;
    for (const touch of touches) {
      identifiers.push(touch.identifier);
      starts.maybeSetInitialPointer(touch, touch.identifier);
    }
    starts.maybeRemoveInitialPointers(identifiers);
  }

  private emitDrag<Event>(device: GestureEmitter<Event>, event: Event, previous: Event): void {
    this.dragCount++;
    device.emit('drag', event, previous);
  }

  private emitDragEnd<Event>(device: GestureEmitter<Event>, event: Event): void {
    this.dragCount = 0;
    this.wasSelection = false;
    device.emit('dragEnd', event);
  }

  private emitSelect<Event>(device: GestureEmitter<Event>, event: Event): void {
    this.wasSelection = true;
    device.emit('select', event);
  }

  private raiseTo(duration: number, displacementSq: number): void {
    this.duration = Math.max(this.duration, duration);
    this.maxDisplacementSq = Math.max(this.maxDisplacementSq, displacementSq);
  }

  private reset(): void {
    this.duration = IDLE;
    this.maxDisplacementSq = IDLE;
    this.dragCount = 0;
    this.starts.maybeRemoveInitialPointers(NO_POINTERS);
  }

  private isInProgress(): boolean {
    return this.duration !== IDLE;
  }

  private hasPassedThresholds(): boolean {
    return this.maxDisplacementSq >= this.thresholdSq && this.duration >= this.config.dragDurationThreshold;
  }

  private isButtonDown({ buttons }: MousePayload): boolean {
    return (buttons & (this.config.mouseButton ?? 0)) !== 0;
  }
}
