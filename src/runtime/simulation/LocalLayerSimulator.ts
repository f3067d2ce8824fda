import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import type { Synchronizer } from '../sync/Synchronizer';
import { ActionEmitter } from './ActionEmitter';
import type { ActionHandler } from './actions';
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

  /** Answers false, and changes nothing, for a handler that is registered already under any action. */
  on<Payload>(action: string, handler: ActionHandler<Payload>): boolean {
    if (this.emitter.isRegistered(handler)) return false;
    this.emitter.on(action, handler);
    return true;
  }

  remove<Payload>(action: string, handler: ActionHandler<Payload>): void {
    this.emitter.remove(action, handler);
  }

  emit(action: string, payload?: unknown): void {
    this.run(action, false, payload);
  }

  destroy(): void {}

  protected run(action: string, predicted: boolean, payload: unknown): void {
    const info = { predicted, from: this.myActorNumber() };
    this.emitter.emit(action, info, this.getScene(), this.constants, payload);
  }
}
