import { log } from '../logging/log';
import type { ActorNumber } from '../scene/types';
import { readActionPack } from '../simulation/ActionPackHandler';
import { RoomActions } from '../simulation/actions';
import { Queue } from '../simulation/Queue';
import { type SimMessage, SimMessageCodes } from '../simulation/SimMessage';
import type { Simulator } from '../simulation/Simulator';
import {
  NetworkMessageCodes,
  NetworkReceiverGroups,
  type NetworkTransport,
  type ReceivedNetworkMessage,
  RoomEvents,
} from './NetworkTransport';
import type { RoomPosition } from './SceneCopy';
import { decodeSimMessage, encodeSimMessage } from './simMessages';

/**
 * Sends and receives a simulator's messages. Buffers everything received while the device joins, then emits the
 * messages that its scene does not include yet and that their sender is authorized to send.
 */
export class RoomMessages {
  /** The actors that have left since this device joined. */
  readonly departed = new Set<ActorNumber>();
  private backlog = new Queue<ReceivedNetworkMessage>();
  private applied = new Map<ActorNumber, number>();
  private sent = 0;
  /** False until this device has the room's scene. */
  isInRoom = false;
  private isPaused = false;

  constructor(
    private readonly transport: NetworkTransport,
    /** Called in order with the edits, for the `SCENE_STORED` messages of other editors. */
    private readonly onStored: (content: string, sender: ActorNumber) => void,
  ) {
    transport.on(RoomEvents.ACTOR_LEFT, (actor) => this.departed.add(actor));
  }

  /** Does nothing while the device is not in the room. */
  send(messages: readonly SimMessage[]): void {
    if (!this.isInRoom) return;
    const { transport } = this;
    // The echo gives the simulator the message's position in room order.
    const wantsEcho = transport.members() !== null;
    for (const message of messages) {
      if (wantsEcho) message.seq = ++this.sent;
      transport.enqueueMessage(
        encodeSimMessage(message),
        wantsEcho ? { receivers: NetworkReceiverGroups.ALL } : {},
      );
    }
    transport.sendEnqueuedMessages();
  }

  /** If a handler throws, the remaining messages are emitted by the next call. */
  emitTo(simulator: Simulator): void {
    if (!this.isInRoom) return;
    this.pull();
    while (this.isInRoom && !this.isPaused && !this.backlog.empty())
      this.emit(this.backlog.dequeue() as ReceivedNetworkMessage, simulator);
  }

  /** Whether there are pending messages from other devices that may change the scene. */
  hasBacklog(): boolean {
    this.pull();
    return this.backlog.toArray().some((received) => {
      const isOwn = received.fromActor === this.transport.myActorNumber();
      const message =
        !isOwn && received.code === NetworkMessageCodes.SIM_MESSAGE && decodeSimMessage(received);
      return message && actionOf(message)?.action !== RoomActions.ACTOR_JOINED;
    });
  }

  position(): RoomPosition {
    return { applied: this.applied, sent: this.sent };
  }

  /** Starts sending, and emitting what the scene does not include. */
  enter(): void {
    this.isInRoom = true;
    this.isPaused = false;
  }

  /** Continues after a member's copy of the scene. */
  resumeAfter(response: ReceivedNetworkMessage, position: RoomPosition | null): void {
    if (!position) {
      this.discard(response);
      return;
    }
    this.applied = new Map(position.applied).set(response.fromActor, position.sent);
    // The member has taken earlier notices into account. Only edits are numbered.
    this.pull();
    const received = this.backlog.toArray();
    const end = received.indexOf(response);
    this.backlog = new Queue();
    received.forEach((message, i) => {
      if (i > end || message.code !== NetworkMessageCodes.SCENE_STORED) this.backlog.enqueue(message);
    });
  }

  /** Keeps what is received until the next `enter`, but continues to send. */
  pause(): void {
    this.isPaused = true;
  }

  /** Drops what has not been emitted. After the return, the same numbers can belong to other actors. */
  leave(): void {
    this.isInRoom = false;
    this.pull();
    this.backlog = new Queue();
    this.applied = new Map();
    this.departed.clear();
  }

  private emit(received: ReceivedNetworkMessage, simulator: Simulator): void {
    const { code, content, fromActor, isFromVisitor } = received;
    const isOther = fromActor !== this.transport.myActorNumber();
    if (code === NetworkMessageCodes.SCENE_STORED && isOther && !isFromVisitor)
      this.onStored(content, fromActor);
    if (code !== NetworkMessageCodes.SIM_MESSAGE) return;
    const message = decodeSimMessage(received);
    if (!message) {
      log.warn(`Actor ${fromActor} sent a malformed message`);
    } else if (this.advance(message, fromActor)) {
      if (!isFromVisitor || this.mayVisitorSend(message))
        simulator.emitMessage(message, fromActor, isFromVisitor);
      else log.debug(`Ignored an action from visitor ${fromActor}`);
    }
  }

  /** Drops the backlog up to and including a message. */
  private discard(last: ReceivedNetworkMessage): void {
    this.pull();
    while (!this.backlog.empty() && this.backlog.dequeue() !== last);
  }

  private pull(): void {
    for (const message of this.transport.receiveBufferedMessages()) this.backlog.enqueue(message);
  }

  /** Records a message as applied. Returns false if the scene already contains it. */
  private advance({ seq }: SimMessage, fromActor: ActorNumber): boolean {
    if (typeof seq !== 'number') return true;
    if (seq <= (this.applied.get(fromActor) ?? 0)) return false;
    this.applied.set(fromActor, seq);
    return true;
  }

  /** Visitors may announce presence. Their syncs are filtered when they are applied. */
  private mayVisitorSend(message: SimMessage): boolean {
    if (message.code === SimMessageCodes.SYNC) return true;
    const pack = actionOf(message);
    if (typeof pack?.payload !== 'number') return false;
    if (pack.action === RoomActions.ACTOR_JOINED) return true;
    // Handlers delete the entities of the actor named, so it must really have left.
    return pack.action === RoomActions.ACTOR_LEFT && this.departed.has(pack.payload);
  }
}

/** Null for a sync, and for an action that cannot be decoded. */
function actionOf(message: SimMessage): { action: string; payload: unknown } | null {
  if (message.code !== SimMessageCodes.ACTION) return null;
  try {
    return readActionPack(message);
  } catch {
    return null;
  }
}
