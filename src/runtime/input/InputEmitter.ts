import type { Input, PayloadArgs, PayloadOf } from './inputs';

/** The emitter owns the payload and may reuse it; handlers must copy what they keep. */
export type InputHandler<Payload = unknown> = (payload: Payload) => void;

const NONE: readonly InputHandler[] = [];

/** Dispatches inputs synchronously to handlers in registration order. */
export class InputEmitter {
  private readonly handlers = new Map<Input, readonly InputHandler[]>();

  // Copy-on-write: a handler may add or remove handlers while it runs.

  on<I extends Input, P = unknown>(
    input: I,
    handler: InputHandler<PayloadOf<I, P>>,
  ): InputHandler<PayloadOf<I, P>> {
    this.handlers.set(input, [...(this.handlers.get(input) ?? NONE), handler as InputHandler]);
    return handler;
  }

  remove<I extends Input, P = unknown>(input: I, handler: InputHandler<PayloadOf<I, P>>): void {
    const rest = (this.handlers.get(input) ?? NONE).filter((other) => other !== handler);
    this.handlers.set(input, rest);
  }

  emit<I extends Input>(input: I, ...payload: PayloadArgs<PayloadOf<I>>): void;
  emit(input: Input, payload?: unknown): void {
    const handlers = this.handlers.get(input) ?? NONE;
    for (const handler of handlers) {
      // Skip handlers that an earlier handler has removed.
      const current = this.handlers.get(input);
      if (current === handlers || current?.includes(handler)) handler(payload);
    }
  }

  removeAllListeners(): void {
    this.handlers.clear();
  }
}
