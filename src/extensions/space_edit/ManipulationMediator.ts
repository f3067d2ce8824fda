import { measureTouchPairs } from '#/editor/gestures/measureTouchPairs';
import { createTouchPair, setTouchPair } from '#/editor/gestures/TwoTouchProcessorBase';
import { GeneralizedManipulationContainer } from '#/editor/manipulation/GeneralizedManipulationContainer';
import { type DragMode, getCursorType } from '#/editor/manipulation/getCursorType';
import type { TouchPair } from '#/host/selection/events';
import type { Camera, Vector3, ViewUtils } from '#/runtime';

/** In normalized screen coordinates. */
export interface ScreenPoint {
  x: number;
  y: number;
}

export interface Touches {
  touches: readonly ScreenPoint[];
}

/** Copies the first two touches, which must exist. */
export function toTouchPair({ touches }: Touches, out: TouchPair): TouchPair {
  const first = touches[0] as ScreenPoint;
  const second = touches[1] as ScreenPoint;
  return setTouchPair(out, first.x, first.y, second.x, second.y);
}

/**
 * Turns drag steps into vertical movement, and sets the cursor for pointer drags. Every operation takes the current
 * position first, writes into `out` and returns it.
 */
export class ManipulationMediator {
  protected readonly tools = new GeneralizedManipulationContainer();
  /** The touches that `readTouches` last copied. */
  protected readonly before = createTouchPair();
  protected readonly after = createTouchPair();

  constructor(private readonly viewUtils: Pick<ViewUtils, 'setCursor'>) {}

  getDragVerticalTranslateBy(
    current: ScreenPoint,
    previous: ScreenPoint,
    camera: Camera,
    point: Vector3,
    out: Vector3,
  ): Vector3 {
    this.setDragCursor('vertical-pan');
    return this.tools.pointerDragVertical.getVerticalTranslationBy(
      previous.x,
      current.x,
      previous.y,
      current.y,
      camera,
      point,
      out,
    );
  }

  getTwoTouchDragVerticalTranslationBy(
    current: Touches,
    previous: Touches,
    camera: Camera,
    point: Vector3,
    out: Vector3,
  ): Vector3 {
    if (!this.readTouches(current, previous)) return out;
    const { getVerticalTranslationBy } = this.tools.twoTouchDragVertical;
    return measureTouchPairs(getVerticalTranslationBy, this.before, this.after, camera, point, out);
  }

  setCursor(name = 'default'): void {
    this.viewUtils.setCursor(name);
  }

  protected setDragCursor(mode: DragMode): void {
    this.setCursor(getCursorType('target', mode));
  }

  /** Copies the first two touches of both events, if they have them. Returns true if both have exactly two. */
  protected readTouches(current: Touches, previous: Touches): boolean {
    if (current.touches.length < 2 || previous.touches.length < 2) return false;
    toTouchPair(previous, this.before);
    toTouchPair(current, this.after);
    return current.touches.length === 2 && previous.touches.length === 2;
  }
}
