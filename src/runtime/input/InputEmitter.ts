import { Emitter } from '#/platform/events/Emitter';
import type { Input, PayloadArgs, PayloadOf } from './inputs';

/** The emitter owns the payload and may reuse it; handlers must copy what they keep. */
export type InputHandler<Payload = unknown> = (payload: Payload) => void;

/** Dispatches inputs synchronously to handlers in registration order. */
export class InputEmitter {
  private readonly emitter = new Emitter<Record<Input, [payload: unknown]>>();

  on<I extends Input, P = unknown>(
    input: I,
    handler: InputHandler<PayloadOf<I, P>>,
  ): InputHandler<PayloadOf<I, P>> {
    this.emitter.on(input, handler as InputHandler);
    return handler;
  }

  remove<I extends Input, P = unknown>(input: I, handler: InputHandler<PayloadOf<I, P>>): void {
    this.emitter.off(input, handler as InputHandler);
  }

  emit<I extends Input>(input: I, ...payload: PayloadArgs<PayloadOf<I>>): void;
  emit(input: Input, payload?: unknown): void {
    this.emitter.emit(input, payload);
  }

  removeAllListeners(): void {
    this.emitter.clear();
  }
}
