import { PanEventParser } from '#/host/touch/PanEventParser';
import { toScreenPoint } from '#/host/touch/screenPoints';
import type { InputReceiver, MousePayload, TouchArgs } from '#/host/types';
import { screen } from '#/platform/screen';
import {
  type Camera,
  HardwareInputs,
  MouseCodes,
  NativeEventInputs,
  setRayFromCamera,
  Vector2,
  WebEventInputs,
} from '#/runtime';

export interface MouseOptions {
  /** Whether the mouse is emitted as a single touch instead of as WEB_MOUSE_* inputs. Evaluated once per press. */
  isMouseAFinger(): boolean;
  signal: AbortSignal;
}

interface Press {
  isFinger: boolean;
  start: PointerEvent;
  last: PointerEvent;
  buttons: number;
}

const { MOUSE_DOWN, MOUSE_MOVE, MOUSE_UP, MOUSE_OUT, MOUSE_ENTER, TOUCH_START, TOUCH_MOVE, TOUCH_END } =
  WebEventInputs;

/**
 * Sends the mouse to a layer. The touch layer cannot: React Native's responder system ignores the second and third
 * button, and any press with Control or Alt held, which is how a mouse scales and turns objects.
 */
export class MouseInput {
  private readonly pointer: PanEventParser;
  private camera: Camera | undefined;
  private press: Press | undefined;

  constructor(
    private readonly surface: HTMLElement,
    private readonly receiver: InputReceiver,
    private readonly options: MouseOptions,
  ) {
    const { signal } = options;
    this.pointer = new PanEventParser(receiver);
    receiver.runtimeEmitter().on(HardwareInputs.VIEWPORT_UPDATED, (camera) => {
      this.camera = camera;
    });
    const on = (
      type: `pointer${'down' | 'move' | 'up' | 'cancel' | 'enter' | 'leave'}`,
      handle: (event: PointerEvent) => void,
    ) =>
      surface.addEventListener(type, (event) => event.pointerType === 'mouse' && handle(event), { signal });
    on('pointerdown', (event) => this.begin(event));
    on('pointermove', (event) => this.move(event));
    on('pointerup', (event) => this.end(event));
    on('pointercancel', () => this.end());
    on('pointerenter', (event) => this.hover(MOUSE_ENTER, event));
    on('pointerleave', (event) => this.hover(MOUSE_OUT, event));
    window.addEventListener('blur', () => this.end(), { signal });
    // With pointer capture this event targets the surface itself, bypassing the touch layer that would cancel it.
    surface.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
    // Keeps the touch layer from seeing the same press. A drag that began on a panel passes through.
    let isOwnPress = false;
    const stopOwnPress = (event: MouseEvent) => {
      if (event.type === 'mousedown') isOwnPress = this.press !== undefined;
      if (isOwnPress) event.stopPropagation();
      if (event.buttons === MouseCodes.NO_BUTTON) isOwnPress = false;
    };
    for (const type of ['mousedown', 'mousemove', 'mouseup'] as const)
      surface.addEventListener(type, stopOwnPress, { signal });
  }

  private begin(event: PointerEvent): void {
    this.end();
    const isFinger = this.options.isMouseAFinger();
    // In touch emulation, the other buttons only move the camera.
    if (isFinger && event.buttons !== MouseCodes.PRIMARY) return;
    this.surface.setPointerCapture(event.pointerId);
    this.press = { isFinger, start: event, last: event, buttons: event.buttons };
    this.pointer.reset();
    this.pointer.grant(toGestureState(this.press, event));
    if (isFinger) this.emitTouch(TOUCH_START, event);
    else this.emitMouse(MOUSE_DOWN, event);
  }

  private move(event: PointerEvent): void {
    const { press } = this;
    if (!press) {
      this.hover(MOUSE_MOVE, event);
      return;
    }
    // Pressing or releasing an additional button fires a move event.
    const changed = event.buttons ^ press.buttons;
    press.buttons = event.buttons;
    if (press.isFinger) this.emitTouch(TOUCH_MOVE, event);
    else if (changed) this.emitMouse(changed & event.buttons ? MOUSE_DOWN : MOUSE_UP, event);
    else this.emitMouse(MOUSE_MOVE, event);
    this.pointer.move(toGestureState(press, event));
    press.last = event;
  }

  /** Without an event, the press was cancelled and ends at its last position. */
  private end(event?: PointerEvent): void {
    const { press } = this;
    if (!press) return;
    this.press = undefined;
    const at = event ?? press.last;
    if (press.isFinger) this.emitTouch(TOUCH_END);
    else this.emitMouse(MOUSE_UP, at, MouseCodes.NO_BUTTON);
    this.receiver.emit(NativeEventInputs.MULTI_POINTER_UP);
    this.pointer.release(toGestureState(press, at));
  }

  private hover(input: string, event: PointerEvent): void {
    if (!(this.press?.isFinger ?? this.options.isMouseAFinger())) this.emitMouse(input, event);
  }

  private emitMouse(input: string, event: PointerEvent, buttons = event.buttons): void {
    const { camera } = this;
    if (!camera) return;
    const payload: MousePayload = { ...toPointerPoint(event, camera), buttons, getCamera: () => camera };
    this.receiver.emit(input, payload);
  }

  private emitTouch(input: string, event?: PointerEvent): void {
    const { camera } = this;
    if (!camera) return;
    const touches = event ? [{ ...toPointerPoint(event, camera), identifier: 0 }] : [];
    const payload: TouchArgs = { touches, getCamera: () => camera, maxTouches: 1 };
    this.receiver.emit(input, payload);
  }
}

function toPointerPoint({ clientX, clientY }: PointerEvent, camera: Camera) {
  const { x, y } = toScreenPoint(clientX, clientY, screen.window(), new Vector2());
  return { x, y, getRay: () => setRayFromCamera(null, camera, { x, y }) };
}

/** The state that a pan responder would report. */
function toGestureState({ start, last }: Press, { clientX, clientY, timeStamp }: PointerEvent) {
  const elapsed = Math.max(1, timeStamp - last.timeStamp);
  return {
    x0: start.clientX,
    y0: start.clientY,
    dx: clientX - start.clientX,
    dy: clientY - start.clientY,
    moveX: clientX,
    moveY: clientY,
    vx: (clientX - last.clientX) / elapsed,
    vy: (clientY - last.clientY) / elapsed,
    numberActiveTouches: 1,
  };
}
