import { wheelZoom } from '../input/wheelZoom';

/** What a user asks of the camera. Distances are fractions of the element's height. */
export interface CameraGestureHandlers {
  /** Another finger or mouse button is down. */
  onGrab(): void;
  /** A finger or the mouse has been lifted. */
  onRelease(): void;
  onTurn(x: number, y: number): void;
  onPan(x: number, y: number): void;
  /** A scale below 1 zooms in. */
  onPinch(scale: number): void;
  onWheel(scale: number): void;
}

/** The bits of `PointerEvent.buttons`. */
const RIGHT_BUTTON = 2;
const MIDDLE_BUTTON = 4;
/** How much the view zooms per pixel. */
const PINCH_SPEED = 0.0032;
const MIDDLE_BUTTON_SPEED = 0.0064;

interface Pointer {
  x: number;
  y: number;
}

/** Recognizes drags, pinches and the wheel on an element. */
export class CameraGestures {
  isEnabled = true;
  private readonly pointers = new Map<number, Pointer>();

  constructor(
    private readonly element: HTMLElement,
    signal: AbortSignal,
    private readonly handlers: CameraGestureHandlers,
  ) {
    Object.assign(element.style, { touchAction: 'none', userSelect: 'none', webkitUserSelect: 'none' });
    element.addEventListener('pointerdown', this.onDown, { signal });
    element.addEventListener('wheel', this.onWheel, { signal, passive: false });
    document.addEventListener('pointermove', this.onMove, { signal });
    document.addEventListener('pointerup', this.onUp, { signal });
    document.addEventListener('pointercancel', this.onUp, { signal });
  }

  /** Disabling ends the current gesture. */
  setEnabled(isEnabled: boolean): void {
    this.isEnabled = isEnabled;
    this.pointers.clear();
  }

  private readonly onDown = ({ pointerId, clientX, clientY }: PointerEvent): void => {
    if (!this.isEnabled) return;
    this.pointers.set(pointerId, { x: clientX, y: clientY });
    this.handlers.onGrab();
  };

  private readonly onUp = ({ pointerId }: PointerEvent): void => {
    if (this.pointers.delete(pointerId)) this.handlers.onRelease();
  };

  private readonly onMove = (event: PointerEvent): void => {
    const { pointers, handlers } = this;
    const pointer = pointers.get(event.pointerId);
    if (!pointer) return;
    // The button was released outside the window.
    if (event.pointerType === 'mouse' && !event.buttons) {
      this.onUp(event);
      return;
    }
    const spreadBefore = this.spread();
    const dx = event.clientX - pointer.x;
    const dy = event.clientY - pointer.y;
    pointer.x = event.clientX;
    pointer.y = event.clientY;
    // Each finger moves the middle between them by its share.
    const unit = pointers.size * (this.element.getBoundingClientRect().height || 1);
    const [x, y] = [dx / unit, dy / unit];
    if (pointers.size > 1) {
      handlers.onPan(x, y);
      handlers.onPinch(Math.exp((spreadBefore - this.spread()) * PINCH_SPEED));
    } else if (event.buttons & RIGHT_BUTTON) handlers.onPan(x, y);
    else if (event.buttons & MIDDLE_BUTTON) handlers.onPinch(Math.exp(-dy * MIDDLE_BUTTON_SPEED));
    else handlers.onTurn(x, y);
  };

  private readonly onWheel = (event: WheelEvent): void => {
    event.preventDefault();
    if (this.isEnabled) this.handlers.onWheel(Math.exp(wheelZoom(event)));
  };

  /** The distance between the first two fingers, in pixels. */
  private spread(): number {
    const [first, second] = this.pointers.values();
    return first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0;
  }
}
