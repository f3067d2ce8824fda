import { Queue } from './Queue';
import type { SimMessage } from './SimMessage';

/** Holds messages back until they are older than the delay, by the sender's clock. */
export class MessageBuffer<T extends { timeSentMs: number } = SimMessage> extends Queue<T> {
  constructor(private readonly delayMs = 300) {
    super();
  }

  ready(): boolean {
    const next = this.peek();
    return next !== undefined && Date.now() - next.timeSentMs > this.delayMs;
  }
}
