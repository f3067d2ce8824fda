import type { ActionHandler, ActionPayloadOf, LocalLayerSimulator } from '#/runtime';

/** An extension's way to the actions of its layer, which run on every device of the room. */
export class ExtensionActionEmitter {
  constructor(private readonly simulator: Pick<LocalLayerSimulator, 'emit' | 'on'>) {}

  emit<A extends string>(action: A, payload?: ActionPayloadOf<A>): void {
    this.simulator.emit(action, payload);
  }

  /** For as long as the layer lives. False: the handler is registered already. */
  on<A extends string, P = unknown>(action: A, handler: ActionHandler<ActionPayloadOf<A, P>>): boolean {
    return this.simulator.on(action, handler);
  }
}
