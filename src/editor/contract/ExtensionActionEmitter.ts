import type { ActionHandler, LocalLayerSimulator } from '#/runtime';

/** An extension's way to the actions of its layer, which run on every device of the room. */
export class ExtensionActionEmitter {
  constructor(private readonly simulator: Pick<LocalLayerSimulator, 'emit' | 'on'>) {}

  emit(action: string, payload?: unknown): void {
    this.simulator.emit(action, payload);
  }

  /** For as long as the layer lives. False: the handler is registered already. */
  on<Payload>(action: string, handler: ActionHandler<Payload>): boolean {
    return this.simulator.on(action, handler);
  }
}
