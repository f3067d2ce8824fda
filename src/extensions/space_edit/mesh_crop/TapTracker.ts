import {
  type DragDisplacementThresholdType,
  DragDisplacementThresholdTypes,
  getDragDisplacementThresholdSq,
} from '#/host/manipulation/dragThresholds';
import { Emitter } from '#/platform/events/Emitter';
import { MouseCodes, Timer, Vector2 } from '#/runtime';

/** @public */
export const DEFAULT_MAX_TAPS = 2;
/** @public */
export const DEFAULT_DRAG_DISPLACEMENT_THRESHOLD_TYPE =
  DragDisplacementThresholdTypes.NormalizedScreenCoordinates;

/** The longest a tap may be held, in seconds. */
const MAX_HOLD = 0.5;
/** The longest pause between the two taps of a double tap, in seconds. */
const MAX_PAUSE = 0.15;
const TAP_LIMIT = 3;

export type TapListener = (x: number, y: number) => void;

export interface TapTrackerConfig {
  maxTaps?: number;
  dragDisplacementThresholdType?: DragDisplacementThresholdType;
}

/** Distinguishes single taps from double taps. A tap is reported once no further press can follow it. */
export class TapTracker {
  private readonly maxTaps: number;
  private readonly thresholdSq: number;
  private readonly timer = new Timer(MAX_HOLD);
  private readonly emitter = new Emitter<{
    singleTap: Parameters<TapListener>;
    doubleTap: Parameters<TapListener>;
  }>();
  private readonly pressedAt = new Vector2();
  private readonly releasedAt = new Vector2();
  private presses = 0;
  private releases = 0;
  /** Which press of a sequence is being held. */
  private mode: 'SINGLE' | 'DOUBLE' | 'TRIPLE' = 'SINGLE';

  constructor({
    maxTaps = DEFAULT_MAX_TAPS,
    dragDisplacementThresholdType = DEFAULT_DRAG_DISPLACEMENT_THRESHOLD_TYPE,
  }: TapTrackerConfig = {}) {
    this.maxTaps = Math.min(maxTaps, TAP_LIMIT);
    this.thresholdSq = getDragDisplacementThresholdSq(dragDisplacementThresholdType);
    this.timer.addTimeUpEvent(() => this.decide());
  }

  onSingleTap(listener: TapListener): void {
    this.emitter.on('singleTap', listener);
  }

  onDoubleTap(listener: TapListener): void {
    this.emitter.on('doubleTap', listener);
  }

  isDoubleTapDragMode(): boolean {
    return this.mode === 'DOUBLE';
  }

  isTripleTapDragMode(): boolean {
    return this.mode === 'TRIPLE';
  }

  touchStart(touchCount: number, x: number, y: number): void {
    if (touchCount === 1) this.press(x, y);
    else if (touchCount === 0) this.reset();
  }

  touchEnd(remainingTouchCount: number, x: number, y: number): void {
    if (remainingTouchCount === 0) this.release(x, y);
  }

  mouseDown(buttons: number, x: number, y: number): void {
    if (buttons === MouseCodes.PRIMARY) this.press(x, y);
    else this.reset();
  }

  mouseUp(buttons: number, x: number, y: number): void {
    if (buttons === MouseCodes.NO_BUTTON) this.release(x, y);
    else this.reset();
  }

  mouseEnter(buttons: number): void {
    if (!(buttons & MouseCodes.PRIMARY)) this.reset();
  }

  update(seconds: number): void {
    this.timer.update(seconds);
  }

  reset(): void {
    this.presses = 0;
    this.releases = 0;
    this.mode = 'SINGLE';
    this.timer.forceStop();
  }

  private press(x: number, y: number): void {
    this.pressedAt.set(x, y);
    if (this.presses >= this.maxTaps) {
      this.reset();
      return;
    }
    this.presses++;
    this.mode = 'SINGLE';
    if (this.releases === this.presses - 1 && this.presses > 1)
      this.mode = this.presses === 2 ? 'DOUBLE' : 'TRIPLE';
    this.restartTimer(MAX_HOLD);
  }

  private release(x: number, y: number): void {
    const hasMoved = this.releasedAt.set(x, y).distanceToSquared(this.pressedAt) >= this.thresholdSq;
    if (hasMoved || this.releases >= this.presses) {
      this.reset();
      return;
    }
    this.releases++;
    this.mode = 'SINGLE';
    this.restartTimer(this.releases === TAP_LIMIT ? 0 : MAX_PAUSE);
  }

  private restartTimer(seconds: number): void {
    this.timer.setTotalTime(seconds);
    this.timer.start();
  }

  /** Keeps the mode: a second or third press that is still down continues as a drag. */
  private decide(): void {
    const taps = this.presses === this.releases ? this.presses : 0;
    this.presses = 0;
    this.releases = 0;
    if (taps !== 1 && taps !== 2) return;
    this.emitter.emit(taps === 1 ? 'singleTap' : 'doubleTap', this.releasedAt.x, this.releasedAt.y);
  }
}
