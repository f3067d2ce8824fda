import { TwoTouchProcessorBase } from './TwoTouchProcessorBase';

type Mode = 'swipe' | 'pinch-rotate';

/** The cosine of about 26 degrees. */
const PARALLEL = 0.9;

/** Decides once per gesture whether two fingers move together (a swipe) or against each other. */
export class TwoTouchProcessorTypeC extends TwoTouchProcessorBase<Mode> {
  constructor() {
    super(2, 0, 'pinch-rotate');
  }

  protected override _calculateMode(): Mode | 'none' {
    if (this.events.length < this.minEventsToEnterMode) return this.initialMode;
    if (this.mode() === 'swipe') return 'swipe';
    this.updateDirection();
    const maySwipe = this.mode() === this.initialMode || this.canStillGoToSwipeModeCount > 0;
    this.canStillGoToSwipeModeCount--;
    return maySwipe && this.t0Direction.dot(this.t1Direction) > PARALLEL ? 'swipe' : 'pinch-rotate';
  }
}
