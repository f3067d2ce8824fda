import { Queue } from './Queue';
import type { SimMessage } from './SimMessage';

/** Delays messages until they are `delayMs` old, by the sender's clock. */
export class MessageBuffer<T extends { timeSentMs: number } = SimMessage> extends Queue<T> {
  constructor(private readonly delayMs = 300) {
    super();
  }

  ready(): boolean {
    const next = this.peek();
    return next !== undefined && Date.now() - next.timeSentMs > this.delayMs;
  }
}
