import type { TouchPair } from '#/host/selection/events';
import { Vector2 } from '#/runtime';

/** @public */
export const MAX_MODE_HISTORY = 9;

/** The summed squared displacement that both touches need before they are classified. */
const SETTLE_NORMALIZED = 0.04;
const SETTLE_PIXELS = 50;

export const createTouchPair = (): TouchPair => ({ x0: 0, y0: 0, x1: 0, y1: 0 });

export function setTouchPair(pair: TouchPair, x0: number, y0: number, x1: number, y1: number): TouchPair {
  pair.x0 = x0;
  pair.y0 = y0;
  pair.x1 = x1;
  pair.y1 = y1;
  return pair;
}

const step = new Vector2();

/**
 * Classifies a two-finger gesture. Once settled, the mode changes only when a full history of classifications agrees.
 */
export class TwoTouchProcessorBase<Mode extends string> {
  readonly initialMode = 'none';
  isNormalizedScreenCoordinates = true;

  /** The most recent touch pairs, oldest first. */
  protected readonly events: TouchPair[] = [];
  protected readonly curTouch = createTouchPair();
  protected readonly t0Direction = new Vector2();
  protected readonly t1Direction = new Vector2();
  protected readonly tDirection = new Vector2();
  protected canStillGoToSwipeModeCount: number;

  private currentMode: Mode | 'none' = this.initialMode;
  private readonly touchPool: TouchPair[] = [];
  private readonly modeHistory: (Mode | 'none')[] = [];
  private readonly firstTouch = createTouchPair();
  /** 0 until the gesture's first touch is recorded. */
  private displacementSq = 0;

  protected constructor(
    protected readonly minEventsToEnterMode: number,
    private readonly swipeBudget: number,
    private lastMode: Mode,
  ) {
    this.canStillGoToSwipeModeCount = swipeBudget;
  }

  mode(): Mode | 'none' {
    return this.currentMode;
  }

  previousNonNoneMode(): Mode {
    return this.lastMode;
  }

  setMode(mode: Mode | 'none'): void {
    this.currentMode = mode;
    if (mode !== this.initialMode) this.lastMode = mode as Mode;
  }

  /** The gesture is not, or no longer, a two-finger gesture. */
  recordInvalidTouch(): void {
    while (this.events.length > 0) this.touchPool.push(this.events.pop() as TouchPair);
    this.modeHistory.length = 0;
    this.currentMode = this.initialMode;
    this.canStillGoToSwipeModeCount = this.swipeBudget;
    this.update();
    this.displacementSq = 0;
  }

  recordValidTouch(x0: number, y0: number, x1: number, y1: number): void {
    const { events, firstTouch: first } = this;
    setTouchPair(this.curTouch, x0, y0, x1, y1);
    if (this.displacementSq === 0) {
      setTouchPair(first, x0, y0, x1, y1);
      this.displacementSq = 1e-5;
    } else {
      this.displacementSq =
        (x0 - first.x0) ** 2 + (y0 - first.y0) ** 2 + (x1 - first.x1) ** 2 + (y1 - first.y1) ** 2;
    }
    events.push(setTouchPair(this.touchPool.pop() ?? createTouchPair(), x0, y0, x1, y1));
    if (events.length > this.minEventsToEnterMode) this.touchPool.push(events.shift() as TouchPair);
    const threshold = this.isNormalizedScreenCoordinates ? SETTLE_NORMALIZED : SETTLE_PIXELS;
    if (this.displacementSq >= threshold) this.update();
  }

  /** Recomputes each touch's mean direction of movement over the recent events. */
  updateDirection(): void {
    const { t0Direction, t1Direction } = this;
    t0Direction.set(0, 0);
    t1Direction.set(0, 0);
    let previous: TouchPair | undefined;
    for (const event of this.events) {
      if (previous) {
        t0Direction.add(step.set(event.x0 - previous.x0, event.y0 - previous.y0).normalize());
        t1Direction.add(step.set(event.x1 - previous.x1, event.y1 - previous.y1).normalize());
      }
      previous = event;
    }
    this.tDirection.addVectors(t0Direction.normalize(), t1Direction.normalize()).normalize();
  }

  protected _calculateMode(): Mode | 'none' {
    throw new Error('child class not implemented');
  }

  private update(): void {
    const history = this.modeHistory;
    const latest = this._calculateMode();
    history.push(latest);
    if (history.length === MAX_MODE_HISTORY) {
      this.setMode(latest);
    } else if (history.length > MAX_MODE_HISTORY) {
      history.shift();
      for (const mode of history) if (mode !== latest) return;
      this.setMode(latest);
    }
  }
}
