import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import type { SimMessage, SimMessageCode } from './SimMessage';

export type SimMessageHandler = (
  message: SimMessage,
  fromActor: ActorNumber,
  scene: Scene,
  isFromVisitor?: boolean,
) => void;

/** Routes each message to the handler for its code. */
export class Simulator {
  private readonly handlers = new Map<SimMessageCode, SimMessageHandler>();

  constructor(private readonly scene: Scene) {}

  registerMessageHandler(code: SimMessageCode, handler: SimMessageHandler): void {
    if (this.handlers.has(code)) {
      throw new Error(`A handler was already registered for message type ${code}!`);
    }
    this.handlers.set(code, handler);
  }

  emitMessage(message: SimMessage, fromActor: ActorNumber, isFromVisitor?: boolean): void {
    const handler = this.handlers.get(message.code);
    if (handler) handler(message, fromActor, this.scene, isFromVisitor);
    else log.warn(`No handler was registered for message type ${message.code}!`);
  }

  getScene(): Scene {
    return this.scene;
  }
}
