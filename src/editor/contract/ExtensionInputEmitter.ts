import {
  HardwareInputs,
  type Input,
  type InputEmitter,
  type InputHandler,
  NativeEventInputs,
  type PayloadOf,
  WebEventInputs,
} from '#/runtime';

/** The inputs that only the focused extension receives. */
const GATED: ReadonlySet<Input> = new Set([
  ...Object.values(NativeEventInputs),
  ...Object.values(WebEventInputs),
  HardwareInputs.VIEWPORT_UPDATED,
]);

/** An extension's access to its layer's inputs. While disabled, it drops user input. */
export class ExtensionInputEmitter {
  private isEnabled = false;
  /** The wrapper registered for each handler. */
  private readonly wrappers = new Map<Input, Map<InputHandler<never>, InputHandler>>();

  constructor(private readonly emitter: InputEmitter) {}

  enable(): void {
    this.isEnabled = true;
  }

  disable(): void {
    this.isEnabled = false;
  }

  /** Returns the layer's ungated emitter. */
  inputEmitter(): InputEmitter {
    return this.emitter;
  }

  on<I extends Input, P = unknown>(input: I, handler: InputHandler<PayloadOf<I, P>>): InputHandler {
    let wrappers = this.wrappers.get(input);
    if (!wrappers) {
      wrappers = new Map();
      this.wrappers.set(input, wrappers);
    }
    const known = wrappers.get(handler);
    if (known) return known;
    const isGated = GATED.has(input);
    const wrapper: InputHandler = (payload) => {
      if (this.isEnabled || !isGated) handler(payload as PayloadOf<I, P>);
    };
    wrappers.set(handler, wrapper);
    this.emitter.on(input, wrapper);
    return wrapper;
  }

  remove<I extends Input, P = unknown>(input: I, handler: InputHandler<PayloadOf<I, P>>): void {
    const wrappers = this.wrappers.get(input);
    const wrapper = wrappers?.get(handler);
    if (!wrappers || !wrapper) {
      console.warn('Event handler not found during remove. %s, %o', input, handler);
      return;
    }
    this.emitter.remove(input, wrapper);
    wrappers.delete(handler);
  }
}
