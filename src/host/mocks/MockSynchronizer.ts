/*
 * Connects a scene to an in-memory transport so that simulation messages can travel between layers
 * without a server. `setup` joins a room and gives the scene its actor number; after that,
 * `sendMessages` encodes outgoing messages and `emitReceivedMessages` decodes incoming ones for a
 * simulator. Checkpointing calls are accepted but do nothing.
 */
import {
  type ActorNumber,
  type CheckpointResult,
  decodeSimMessage,
  encodeSimMessage,
  InMemoryNetworkTransport,
  type MasterProtocol,
  MasterProtocols,
  NetworkMessageCodes,
  type NetworkTransport,
  type Scene,
  type SimMessage,
  type Simulator,
  type Synchronizer,
} from '#/runtime';
import { psleep } from '#/runtime/http/promises';

/** Shares a scene with other layers in this process. Nothing is stored. */
export class MockSynchronizer implements Synchronizer {
  private readonly transport: InMemoryNetworkTransport;
  /**
   * The pending or finished join, null before `setup`; `destroy` uses it to wait.
   */
  private ready: Promise<void> | null = null;

  constructor(
    private readonly scene: Scene,
    masterProtocol: MasterProtocol = MasterProtocols.Master,
    private readonly setupDelayMs = 0,
  ) {
    this.transport = new InMemoryNetworkTransport(masterProtocol);
  }

  setup(room: string): Promise<void> {
    this.ready = this.join(room);
    return this.ready;
  }

  async destroy(): Promise<void> {
    // Waits for a join in progress, which could otherwise enter the room after this cleanup.
    // Without a `setup` this awaits null and goes on; if the join failed, `destroy` rejects too.
    await this.ready;
    if (this.transport.isInRoom()) this.transport.leaveCurrentRoom();
  }

  getScene(): Scene {
    return this.scene;
  }

  getNetworkTransport(): NetworkTransport {
    return this.transport;
  }

  sendMessages(messages: readonly SimMessage[]): void {
    // Queues the whole batch before sending, so one send covers all messages in their given order.
    for (const message of messages) this.transport.enqueueMessage(encodeSimMessage(message), {});
    this.transport.sendEnqueuedMessages();
  }

  emitReceivedMessages(simulator: Pick<Simulator, 'emitMessage'>): void {
    for (const received of this.transport.receiveBufferedMessages()) {
      // The transport may carry other kinds of message, which are skipped, as are those that
      // decode to nothing.
      if (received.code !== NetworkMessageCodes.SIM_MESSAGE) continue;
      const message = decodeSimMessage(received);
      if (message) simulator.emitMessage(message, received.fromActor);
    }
  }

  enableCheckpointing(_isEnabled: boolean): void {}

  allowCheckpoints(): void {}

  onStatusChange(): () => void {
    return () => {};
  }

  async maybeCheckpoint(_force: boolean): Promise<CheckpointResult> {
    // Reports a skip even when a checkpoint is forced.
    return 'skipped';
  }

  myActorNumber(): ActorNumber {
    return this.transport.myActorNumber();
  }

  private async join(room: string): Promise<void> {
    await psleep(this.setupDelayMs);
    await this.transport.setup();
    await this.transport.createOrJoinRoom(room);
    // Comes last because the actor number is read from the transport once the room has been
    // joined.
    this.scene._setActorNumber(this.transport.myActorNumber());
  }
}
