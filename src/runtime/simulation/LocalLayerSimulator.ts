import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import type { Synchronizer } from '../sync/Synchronizer';
import { ActionEmitter } from './ActionEmitter';
import type { ActionHandler, ActionPayloadOf } from './actions';
import { Constants } from './Constants';
import { Simulator } from './Simulator';

/** Runs a layer's actions on this device only. */
export class LocalLayerSimulator {
  protected readonly emitter = new ActionEmitter();
  protected readonly constants = new Constants();
  protected readonly simulator: Simulator;

  constructor(scene: Scene) {
    this.simulator = new Simulator(scene);
  }

  synchronizer(): Synchronizer | null {
    return null;
  }

  getScene(): Scene {
    return this.simulator.getScene();
  }

  myActorNumber(): ActorNumber {
    return 0;
  }

  /** Returns false, and changes nothing, if the handler is already registered for any action. */
  on<A extends string, P = unknown>(action: A, handler: ActionHandler<ActionPayloadOf<A, P>>): boolean {
    if (this.emitter.isRegistered(handler)) return false;
    this.emitter.on(action, handler);
    return true;
  }

  remove<A extends string, P = unknown>(action: A, handler: ActionHandler<ActionPayloadOf<A, P>>): void {
    this.emitter.remove(action, handler);
  }

  emit<A extends string>(action: A, payload?: ActionPayloadOf<A>): void {
    this.run(action, false, payload);
  }

  destroy(): void {}

  protected run(action: string, predicted: boolean, payload: unknown): void {
    const info = { predicted, from: this.myActorNumber() };
    this.emitter.emit(action, info, this.getScene(), this.constants, payload);
  }
}
