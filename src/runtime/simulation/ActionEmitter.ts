import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import type { ActionHandler, ActionInfo } from './actions';
import type { Constants } from './Constants';

/** More handlers than this for one action are reported as a possible leak. */
const LEAK_WARNING_THRESHOLD = 50;

const NONE: readonly ActionHandler[] = [];

/** Dispatches named actions to their handlers. A handler can be registered for only one action at a time. */
export class ActionEmitter {
  private readonly handlers = new Map<string, readonly ActionHandler[]>();
  private readonly actionOf = new Map<unknown, string>();

  // Copy-on-write: a handler may add or remove handlers while it runs.

  on<Payload>(action: string, handler: ActionHandler<Payload>): ActionHandler<Payload> {
    if (this.isRegistered(handler)) throw new Error('callback already registered to this action');
    const handlers = [...(this.handlers.get(action) ?? NONE), handler as ActionHandler];
    if (handlers.length > LEAK_WARNING_THRESHOLD)
      log.warn(`${handlers.length} handlers of ${action}, is this a leak?`);
    this.handlers.set(action, handlers);
    this.actionOf.set(handler, action);
    return handler;
  }

  isRegistered<Payload>(handler: ActionHandler<Payload>): boolean {
    return this.actionOf.has(handler);
  }

  remove<Payload>(action: string, handler: ActionHandler<Payload>): void {
    if (this.actionOf.get(handler) !== action) return;
    this.actionOf.delete(handler);
    const rest = (this.handlers.get(action) ?? NONE).filter((other) => other !== handler);
    this.handlers.set(action, rest);
  }

  emit(action: string, info: ActionInfo, scene: Scene, constants: Constants, payload?: unknown): void {
    for (const handler of this.handlers.get(action) ?? NONE) handler(scene, constants, info, payload);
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
