import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { registryInstance } from '../scene/serializer/SerializerRegistry';
import type { ActorNumber } from '../scene/types';
import type { Synchronizer } from '../sync/Synchronizer';
import type { ActionEmitter } from './ActionEmitter';
import type { ActionInfo } from './actions';
import type { Constants } from './Constants';
import { type SimMessage, SimMessageCodes } from './SimMessage';

/** One action on its way through the room. */
class ActionPack {
  static readonly className = 'ActionPack';

  constructor(
    readonly action: string,
    readonly payload: unknown,
  ) {}
}

registryInstance.register(
  ActionPack,
  (serializer, { action, payload }) => {
    serializer.serializeString('a', action);
    serializer.serializeAny('t', payload);
  },
  (deserializer) => new ActionPack(deserializer.deserializeString('a'), deserializer.deserializeAny('t')),
);

/** Runs actions here and carries them to the other devices of the room. */
export class ActionPackHandler {
  constructor(
    private readonly emitter: ActionEmitter,
    private readonly constants: Constants,
    private readonly synchronizer: Synchronizer,
    private readonly serializer = new JsonSerializer(),
    private readonly deserializer = new JsonDeserializer(),
  ) {}

  emitAction(action: string, info: ActionInfo, scene: Scene, payload?: unknown): void {
    this.emitter.emit(action, info, scene, this.constants, payload);
  }

  sendAction(action: string, payload?: unknown): void {
    log.debug('Sending action over network', action);
    this.serializer.serializeNonPrimitive('actionPack', new ActionPack(action, payload));
    const content = this.serializer.getEncodeObj();
    this.synchronizer.sendMessages([{ code: SimMessageCodes.ACTION, content, timeSentMs: Date.now() }]);
  }

  receiveAction(message: SimMessage, fromActor: ActorNumber, scene: Scene): void {
    if (message.code !== SimMessageCodes.ACTION) {
      throw new Error('ActionPackHandler only handles ACTION messages!');
    }
    this.deserializer.decodeFromObj(message.content);
    const { action, payload } = this.deserializer.deserializeNonPrimitive('actionPack', ActionPack);
    log.debug('Received action over network', action);
    this.emitAction(action, { predicted: false, from: fromActor }, scene, payload);
  }
}
