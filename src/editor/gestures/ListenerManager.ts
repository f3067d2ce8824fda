import type { Input, InputHandler, PayloadOf } from '#/runtime';

/** A layer's input emitter, or an extension's gated view of it. */
export interface Subscribable {
  on<I extends Input, P = unknown>(input: I, handler: InputHandler<PayloadOf<I, P>>): unknown;
  remove<I extends Input, P = unknown>(input: I, handler: InputHandler<PayloadOf<I, P>>): void;
}

/** Subscribes and unsubscribes a group of input handlers together. Starts disabled. */
export class ListenerManager {
  private readonly listeners: [Input, InputHandler][] = [];
  private enabled = false;

  constructor(private readonly emitter: Subscribable) {}

  registerListener<I extends Input, P = unknown>(input: I, handler: InputHandler<PayloadOf<I, P>>): this {
    this.listeners.push([input, handler as InputHandler]);
    if (this.enabled) this.emitter.on<I, P>(input, handler);
    return this;
  }

  setEnabled(enabled: boolean): void {
    if (enabled === this.enabled) return;
    this.enabled = enabled;
    for (const [input, handler] of this.listeners) {
      if (enabled) this.emitter.on(input, handler);
      else this.emitter.remove(input, handler);
    }
  }

  isEnabled(): boolean {
    return this.enabled;
  }
}
