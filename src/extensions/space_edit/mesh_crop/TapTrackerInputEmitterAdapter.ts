import { ListenerManager, type Subscribable } from '#/editor/gestures/ListenerManager';
import { LifecycleInputs, WebEventInputs } from '#/runtime';
import type { ScreenPoint } from '../ManipulationMediator';
import type { TapListener, TapTracker } from './TapTracker';

/** Feeds a tap tracker from an emitter's touch, mouse and frame inputs. Starts disabled. */
export class TapTrackerInputEmitterAdapter {
  private readonly inputs: ListenerManager;
  /** Where the first finger was last seen: an end event no longer lists the lifted finger. */
  private previousTouch: ScreenPoint | undefined;

  constructor(
    emitter: Subscribable,
    private readonly tracker: TapTracker,
  ) {
    this.inputs = new ListenerManager(emitter)
      .registerListener(WebEventInputs.TOUCH_START, ({ touches }) => {
        this.previousTouch = touches[0];
        tracker.touchStart(touches.length, touches[0]?.x ?? 0, touches[0]?.y ?? 0);
      })
      .registerListener(WebEventInputs.TOUCH_MOVE, ({ touches }) => {
        this.previousTouch = touches[0];
      })
      .registerListener(WebEventInputs.TOUCH_END, ({ touches }) => {
        if (this.previousTouch) tracker.touchEnd(touches.length, this.previousTouch.x, this.previousTouch.y);
        this.previousTouch = touches[0];
      })
      .registerListener(WebEventInputs.MOUSE_DOWN, ({ buttons, x, y }) => tracker.mouseDown(buttons, x, y))
      .registerListener(WebEventInputs.MOUSE_UP, ({ buttons, x, y }) => tracker.mouseUp(buttons, x, y))
      .registerListener(WebEventInputs.MOUSE_ENTER, ({ buttons }) => tracker.mouseEnter(buttons))
      .registerListener(LifecycleInputs.UPDATE, ({ deltaTime }) => tracker.update(deltaTime));
  }

  setEnabled(enabled: boolean): void {
    this.inputs.setEnabled(enabled);
    // An undecided tap must not fire when the adapter is next enabled.
    if (!enabled) this.tracker.reset();
  }

  onSingleTap(listener: TapListener): void {
    this.tracker.onSingleTap(listener);
  }

  onDoubleTap(listener: TapListener): void {
    this.tracker.onDoubleTap(listener);
  }

  isDoubleTapDragMode(): boolean {
    return this.tracker.isDoubleTapDragMode();
  }

  isTripleTapDragMode(): boolean {
    return this.tracker.isTripleTapDragMode();
  }
}
