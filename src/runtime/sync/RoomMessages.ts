import { log } from '../logging/log';
import type { ActorNumber } from '../scene/types';
import { readActionPack } from '../simulation/ActionPackHandler';
import { RoomActions } from '../simulation/actions';
import { entityWriteOf } from '../simulation/entityActions';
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
import type { SnapshotPosition } from './sceneSnapshot';
import { decodeSimMessage, encodeSimMessage } from './simMessages';

/**
 * Sends and receives a simulator's messages. Buffers everything received since the join, then emits the messages that
 * the loaded scene does not include yet and that their sender is authorized to send.
 */
export class RoomMessages {
  /** The actors that have left since this device joined. */
  readonly departed = new Set<ActorNumber>();
  private readonly backlog = new Queue<ReceivedNetworkMessage>();
  private applied = new Map<ActorNumber, number>();
  private sent = 0;
  /** The actor that supplied the scene, and the `seq` of its last message that the scene includes. */
  private donor = { actor: -1, sent: 0 };
  private isConnected = true;

  constructor(private readonly transport: NetworkTransport) {
    transport.on(RoomEvents.ACTOR_LEFT, (actor) => this.departed.add(actor));
    transport.onConnectionLost(() => {
      this.isConnected = false;
    });
  }

  send(messages: readonly SimMessage[]): void {
    const { transport } = this;
    // The echo gives the simulator the message's position in room order.
    const wantsEcho = this.isConnected && transport.members() !== null;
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
    this.pull();
    while (!this.backlog.empty()) {
      const received = this.backlog.dequeue() as ReceivedNetworkMessage;
      if (received.code !== NetworkMessageCodes.SIM_MESSAGE) continue;
      const { fromActor, isFromVisitor } = received;
      const message = decodeSimMessage(received);
      if (!message) {
        log.warn(`Actor ${fromActor} sent a malformed message`);
      } else if (this.advance(message, fromActor)) {
        if (!isFromVisitor || this.mayVisitorSend(message))
          simulator.emitMessage(message, fromActor, isFromVisitor);
        else log.debug(`Ignored an action from visitor ${fromActor}`);
      }
    }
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

  /** Drops the backlog up to and including a message, or all of it. */
  discard(last?: ReceivedNetworkMessage): void {
    this.pull();
    while (!this.backlog.empty() && this.backlog.dequeue() !== last);
  }

  position(): SnapshotPosition {
    return { applied: this.applied, sent: this.sent };
  }

  /** Resumes from the position of a scene snapshot. */
  resumeFrom(actor: ActorNumber, { applied, sent }: SnapshotPosition): void {
    this.applied = applied;
    this.donor = { actor, sent };
  }

  private pull(): void {
    for (const message of this.transport.receiveBufferedMessages()) this.backlog.enqueue(message);
  }

  /** Records a message as applied. Returns false if the scene already contains it. */
  private advance(message: SimMessage, fromActor: ActorNumber): boolean {
    const { seq } = message;
    if (typeof seq !== 'number') return true;
    if (seq <= (this.applied.get(fromActor) ?? 0)) return false;
    this.applied.set(fromActor, seq);
    if (fromActor !== this.donor.actor || seq > this.donor.sent) return true;
    // The donor applied this out of order. Overwrites are reapplied in order; other actions must not run twice.
    const pack = actionOf(message);
    return !pack || entityWriteOf(pack.action, pack.payload) !== null;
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
