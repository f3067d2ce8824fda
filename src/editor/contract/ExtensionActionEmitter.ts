import type { ActionHandler, ActionPayloadOf, LocalLayerSimulator } from '#/runtime';

/** An extension's access to room actions, which run on every device in the room. */
export class ExtensionActionEmitter {
  constructor(private readonly simulator: Pick<LocalLayerSimulator, 'emit' | 'on'>) {}

  emit<A extends string>(action: A, payload?: ActionPayloadOf<A>): void {
    this.simulator.emit(action, payload);
  }

  /** Subscribes for the life of the layer. Returns false if the handler is already registered. */
  on<A extends string, P = unknown>(action: A, handler: ActionHandler<ActionPayloadOf<A, P>>): boolean {
    return this.simulator.on(action, handler);
  }
}
