import { Emitter } from '#/platform/events/Emitter';
import type { ActorNumber } from '../scene/types';
import {
  type ConnectionState,
  type MasterProtocol,
  MasterProtocols,
  type NetworkMessage,
  type NetworkMessageOptions,
  type ReceivedNetworkMessage,
  type RoomEvent,
} from './NetworkTransport';

/** Base class for transports: outgoing queue, incoming buffers, listeners and master protocol. */
export abstract class BufferedTransport {
  private readonly queue: Array<[NetworkMessage, NetworkMessageOptions]> = [];
  private writeBuffer: ReceivedNetworkMessage[] = [];
  private readBuffer: ReceivedNetworkMessage[] = [];
  private onMessage: ((message: ReceivedNetworkMessage) => void) | null = null;
  private readonly emitter = new Emitter<
    Record<RoomEvent, [actor: ActorNumber]> & { connection: [state: ConnectionState] }
  >();

  constructor(private readonly masterProtocol: MasterProtocol) {}

  protected abstract send(message: NetworkMessage, options: NetworkMessageOptions): void;

  /** Whether the room has made this device its master. */
  protected abstract isElectedMaster(): boolean;

  on(event: RoomEvent, handler: (actor: ActorNumber) => void): void {
    this.emitter.on(event, handler);
  }

  onConnectionChange(listener: (state: ConnectionState) => void): void {
    this.emitter.on('connection', listener);
  }

  isMasterActor(): boolean {
    if (this.masterProtocol === MasterProtocols.Automatic) return this.isElectedMaster();
    return this.masterProtocol === MasterProtocols.Master;
  }

  enqueueMessage(message: NetworkMessage, options: NetworkMessageOptions): void {
    this.queue.push([message, options]);
  }

  sendEnqueuedMessages(): void {
    for (const [message, options] of this.queue.splice(0)) this.send(message, options);
  }

  receiveBufferedMessages(): readonly ReceivedNetworkMessage[] {
    const received = this.writeBuffer;
    this.writeBuffer = this.readBuffer;
    this.writeBuffer.length = 0;
    this.readBuffer = received;
    return received;
  }

  setOnMessage(handler: (message: ReceivedNetworkMessage) => void): void {
    this.onMessage = handler;
  }

  protected emitRoomEvent(event: RoomEvent, actor: ActorNumber): void {
    this.emitter.emit(event, actor);
  }

  protected emitConnectionChange(state: ConnectionState): void {
    this.emitter.emit('connection', state);
  }

  protected receive(message: ReceivedNetworkMessage): void {
    this.writeBuffer.push(message);
    this.onMessage?.(message);
  }
}
