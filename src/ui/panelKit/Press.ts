import type { GestureResponderEvent, Insets, View } from 'react-native';
import { emulatedMouse } from '#/platform/emulatedMouse';
import { placement } from '#/platform/placement';
import { MIN_TOUCH_TARGET } from '../appKit/minTouchTarget';
import { moveEvent, type PressMoveEvent, type PressReleaseEvent, releaseEvent } from './pressEvents';

type Handler = ((event: GestureResponderEvent) => void) | null;

export interface PressHandlers {
  onPress?: Handler;
  onPressIn?: Handler;
  onPressOut?: Handler;
  onLongPress?: Handler;
  /** The press ended without a release: a scroll view took the touch over, or the control unmounted. */
  onPressCancel?: (() => void) | null;
  delayLongPress?: number;
  /** How far the touch may move outside the control before the press ends. */
  pressRetentionOffset?: number | Insets | null;
}

const LONG_PRESS_MS = 500;
/** In AR, the surface under a drag is found some frames after the move. */
const DROP_DELAY_MS = 300;
const RETENTION = 20;

interface Region {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** Tracks a single touch that started on a control. */
export class Press {
  handlers: PressHandlers = {};
  private region?: Region;
  private isDown = false;
  private inside = false;
  private isLongPress = false;
  private timer?: ReturnType<typeof setTimeout>;
  private previousX = 0;
  private previousY = 0;

  /** Move and release events go to the callbacks captured when the control was created. */
  constructor(
    private readonly show: (pressed: boolean) => void,
    private readonly onPressMove?: (event: PressMoveEvent) => void,
    private readonly onPressRelease?: (event: PressReleaseEvent) => void,
  ) {}

  grant(event: GestureResponderEvent, view: View | null): void {
    const { touches, pageX, pageY } = event.nativeEvent;
    const touch = touches[0] ?? { pageX, pageY };
    this.previousX = touch.pageX;
    this.previousY = touch.pageY;
    this.isDown = true;
    this.region = undefined;
    if (view) placement.measureOnPage(view, (...frame) => this.setRegion(...frame));
    this.isLongPress = false;
    if (this.handlers.onLongPress) {
      this.timer = setTimeout(() => {
        this.isLongPress = true;
        this.handlers.onLongPress?.(event);
      }, this.handlers.delayLongPress ?? LONG_PRESS_MS);
    }
    this.enter(event);
  }

  move(event: GestureResponderEvent): void {
    const touch = event.nativeEvent.touches[0] ?? event.nativeEvent;
    const { pageX: x, pageY: y } = touch;
    // Until the control is measured, treat the touch as inside.
    const { region } = this;
    const inside =
      !region || (x >= region.left && x <= region.right && y >= region.top && y <= region.bottom);
    if (inside && !this.inside) this.enter(event);
    else if (!inside && this.inside) this.leave(event);

    if (!this.onPressMove) return;
    const dx = x - this.previousX;
    const dy = y - this.previousY;
    this.previousX = x;
    this.previousY = y;
    this.onPressMove(moveEvent(x, y, dx, dy));
  }

  release(event: GestureResponderEvent): void {
    emulatedMouse.suppress(event);
    this.isDown = false;
    const pressed = this.inside && !this.isLongPress;
    if (this.inside) this.leave(event);
    if (pressed) this.handlers.onPress?.(event);
    const { pageX, pageY } = event.nativeEvent;
    this.onPressRelease?.(releaseEvent(pageX, pageY));
  }

  /** Plays a whole drag from the control to a point of the page, in place of a touch. */
  dragTo(event: GestureResponderEvent, x: number, y: number): void {
    if (this.isDown) return;
    this.isDown = true;
    this.enter(event);
    this.leave(event);
    const move = () => this.onPressMove?.(moveEvent(x, y, 0, 0));
    move();
    this.timer = setTimeout(() => {
      this.isDown = false;
      // The first move only starts the drag.
      move();
      this.onPressRelease?.(releaseEvent(x, y));
    }, DROP_DELAY_MS);
  }

  /** Called when another responder takes over the touch or the control unmounts. */
  cancel(event?: GestureResponderEvent): void {
    clearTimeout(this.timer);
    if (event && this.inside) this.leave(event);
    if (this.isDown) this.handlers.onPressCancel?.();
    this.isDown = false;
  }

  private setRegion(left: number, top: number, width: number, height: number): void {
    const offset = this.handlers.pressRetentionOffset ?? RETENTION;
    const {
      left: l = 0,
      top: t = 0,
      right: r = 0,
      bottom: b = 0,
    } = typeof offset === 'number' ? { left: offset, top: offset, right: offset, bottom: offset } : offset;
    const x = Math.max(0, MIN_TOUCH_TARGET - width) / 2;
    const y = Math.max(0, MIN_TOUCH_TARGET - height) / 2;
    this.region = {
      left: left - Math.max(l, x),
      top: top - Math.max(t, y),
      right: left + width + Math.max(r, x),
      bottom: top + height + Math.max(b, y),
    };
  }

  private enter(event: GestureResponderEvent): void {
    this.inside = true;
    this.show(true);
    this.handlers.onPressIn?.(event);
  }

  private leave(event: GestureResponderEvent): void {
    clearTimeout(this.timer);
    this.inside = false;
    this.show(false);
    this.handlers.onPressOut?.(event);
  }
}
