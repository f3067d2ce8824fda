import type { TouchArgs } from '#/host/types';
import { WebEventInputs } from '#/runtime';
import type { Subscribable } from './ListenerManager';
import type { TwoTouchProcessorBase } from './TwoTouchProcessorBase';

/** Feeds a two-touch classifier from an emitter's touch inputs, for as long as the emitter lives. */
export class TwoTouchProcessorInputEmitterAdapter<Mode extends string> {
  constructor(
    emitter: Subscribable,
    private readonly processor: TwoTouchProcessorBase<Mode>,
  ) {
    emitter.on(WebEventInputs.TOUCH_START, (event) => {
      processor.recordInvalidTouch();
      this.recordPair(event);
    });
    emitter.on(WebEventInputs.TOUCH_MOVE, (event) => {
      if (!this.recordPair(event)) processor.recordInvalidTouch();
    });
  }

  mode(): Mode | 'none' {
    return this.processor.mode();
  }

  previousNonNoneMode(): Mode {
    return this.processor.previousNonNoneMode();
  }

  /** Returns false unless the event has exactly two touches. */
  private recordPair({ touches }: TouchArgs): boolean {
    const first = touches[0];
    const second = touches[1];
    if (!first || !second || touches.length > 2) return false;
    this.processor.recordValidTouch(first.x, first.y, second.x, second.y);
    return true;
  }
}
