import { log } from '../logging/log';
import type { Stamp } from '../scene/EditStamps';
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

/** The wire form of an action. */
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

/** An action that writes to an entity has a stamp. */
function createActionMessage(
  action: string,
  payload: unknown,
  stamp?: Stamp,
  serializer = new JsonSerializer(),
): SimMessage {
  serializer.serializeNonPrimitive('actionPack', new ActionPack(action, payload));
  const content = serializer.getEncodeObj();
  return { code: SimMessageCodes.ACTION, content, timeSentMs: Date.now(), stamp };
}

/** Decodes the action of an ACTION message. Throws if it is malformed. */
export function readActionPack({ content }: SimMessage, deserializer = new JsonDeserializer()): ActionPack {
  deserializer.decodeFromObj(content);
  return deserializer.deserializeNonPrimitive('actionPack', ActionPack);
}

/** Runs actions locally and exchanges them with the other devices in the room. */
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

  /** Sends an action to the room. */
  sendAction(action: string, payload?: unknown, stamp?: Stamp): void {
    log.debug('Sending action over network', action);
    this.synchronizer.sendMessages([createActionMessage(action, payload, stamp, this.serializer)]);
  }

  /** `around` may prepare the scene for the action, and skips it by not calling `run`. */
  receiveAction(
    message: SimMessage,
    fromActor: ActorNumber,
    scene: Scene,
    around: (action: string, payload: unknown, run: () => void) => void = (_action, _payload, run) => run(),
  ): void {
    if (message.code !== SimMessageCodes.ACTION) {
      throw new Error('ActionPackHandler only handles ACTION messages!');
    }
    const { action, payload } = readActionPack(message, this.deserializer);
    log.debug('Received action over network', action);
    around(action, payload, () =>
      this.emitAction(action, { predicted: false, from: fromActor }, scene, payload),
    );
  }
}
