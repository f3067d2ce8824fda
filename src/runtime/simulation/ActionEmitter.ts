import { Emitter } from '#/platform/events/Emitter';
import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import type { ActionHandler, ActionInfo } from './actions';
import type { Constants } from './Constants';

/** More handlers than this for one action are reported as a possible leak. */
const LEAK_WARNING_THRESHOLD = 50;

/** Dispatches named actions to their handlers. A handler can be registered for only one action at a time. */
export class ActionEmitter {
  private readonly emitter = new Emitter<Record<string, Parameters<ActionHandler>>>();
  private readonly actionOf = new Map<unknown, string>();

  on<Payload>(action: string, handler: ActionHandler<Payload>): ActionHandler<Payload> {
    if (this.isRegistered(handler)) throw new Error('callback already registered to this action');
    this.emitter.on(action, handler as ActionHandler);
    this.actionOf.set(handler, action);
    const count = [...this.actionOf.values()].filter((other) => other === action).length;
    if (count > LEAK_WARNING_THRESHOLD) log.warn(`${count} handlers of ${action}, is this a leak?`);
    return handler;
  }

  isRegistered<Payload>(handler: ActionHandler<Payload>): boolean {
    return this.actionOf.has(handler);
  }

  remove<Payload>(action: string, handler: ActionHandler<Payload>): void {
    if (this.actionOf.get(handler) !== action) return;
    this.actionOf.delete(handler);
    this.emitter.off(action, handler as ActionHandler);
  }

  emit(action: string, info: ActionInfo, scene: Scene, constants: Constants, payload?: unknown): void {
    this.emitter.emit(action, scene, constants, info, payload);
  }

  /** Resolves with the arguments of the count-th emission from now on. */
  waitFor(action: string, count = 1): Promise<Parameters<ActionHandler>> {
    return new Promise((resolve) => {
      let remaining = count;
      const handler: ActionHandler = (...emission) => {
        if (--remaining > 0) return;
        this.remove(action, handler);
        resolve(emission);
      };
      this.on(action, handler);
    });
  }
}
