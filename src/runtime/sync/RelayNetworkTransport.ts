import { sockets } from '#/platform/sockets';
import type { Socket } from '#/platform/sockets/types';
import { HttpClient } from '../http/HttpClient';
import { pollUntil } from '../http/promises';
import { log } from '../logging/log';
import type { ActorNumber } from '../scene/types';
import { BufferedTransport } from './BufferedTransport';
import { isAddressedTo } from './isAddressedTo';
import type { NetworkMessage, NetworkMessageOptions, NetworkTransport, RoomEvent } from './NetworkTransport';

// Settings of the build, for a relay that has been moved.
const SOCKET_PORT = process.env.EXPO_PUBLIC_RELAY_SOCKET_PORT || 8088;
const HTTP_PORT = process.env.EXPO_PUBLIC_RELAY_HTTP_PORT || 8089;

const JOIN_POLLING_MS = 100;
/** A room is joined within about ten seconds, or not at all. */
const JOIN_ATTEMPTS = 100;

/** The kinds of frames, in both directions. */
const JOIN = 0;
const MESSAGE = 1;
/** Towards the relay: leave the room. From it: someone came or left. */
const LEAVE_OR_EVENT = 2;

/** What a frame from the relay may hold, besides whatever else. */
interface Frame {
  kind?: unknown;
  actorNumber?: unknown;
  fromActor?: unknown;
  ev?: unknown;
  content?: { message?: Partial<NetworkMessage>; opts?: NetworkMessageOptions | null } | null;
}

/**
 * Rooms of our own relay. It sends every message to everyone in the room, the sender too; each receiver finds out
 * whether it is meant.
 */
export class RelayNetworkTransport extends BufferedTransport implements NetworkTransport {
  private socketUrl = '';
  private httpUrl = '';
  private socket: Socket | null = null;
  private actor: ActorNumber = -1;
  private room = '';
  private groups: ReadonlySet<number> = new Set();

  /** An "s" in front of the host asks for a secure connection. */
  setIP(host: string): this {
    return /^s/i.test(host) ? this.setIPSecure(host.slice(1)) : this.setHost('ws', 'http', host);
  }

  setIPSecure(host: string): this {
    return this.setHost('wss', 'https', host);
  }

  async setup(): Promise<void> {
    this.socket = await sockets.open(this.socketUrl, {
      onText: (text) => this.receiveFrame(text),
      onClose: () => {
        this.socket = null;
        log.warn(`Lost the connection to the relay of room ${this.room}`);
        this.emitConnectionLost();
      },
    });
  }

  isSetup(): boolean {
    return this.socket !== null;
  }

  destroy(): void {
    this.socket?.close();
    this.socket = null;
  }

  async currentActors(): Promise<Set<ActorNumber>> {
    const client = new HttpClient(this.httpUrl, { maxRetries: 0 });
    const actors = await client.get('/currentActors/:room', { room: this.room });
    console.log(actors);
    if (!Array.isArray(actors)) throw new Error('The relay did not answer with a list of actors');
    return new Set(actors);
  }

  myActorNumber(): ActorNumber {
    return this.actor;
  }

  async createOrJoinRoom(room: string): Promise<boolean> {
    this.actor = -1;
    this.sendFrame({ kind: JOIN, room });
    this.room = room;
    await pollUntil(this.isInRoom.bind(this), `No answer from the relay`, JOIN_POLLING_MS, JOIN_ATTEMPTS);
    return true;
  }

  /** The relay makes every room that is asked for. */
  async roomExists(): Promise<boolean> {
    return true;
  }

  leaveCurrentRoom(): void {
    this.sendFrame({ kind: LEAVE_OR_EVENT });
    this.actor = -1;
    this.room = '';
  }

  isInRoom(): boolean {
    return this.actor !== -1;
  }

  numPlayersInCurrentRoom(): number {
    throw new Error('not implemented');
  }

  setInterestGroup(groups: readonly number[]): void {
    this.groups = new Set(groups);
  }

  testDropRoomConnection(): void {}

  testDropMasterConnection(): void {}

  protected isMasterByRoom(): boolean {
    return this.actor === 1;
  }

  protected send(message: NetworkMessage, opts: NetworkMessageOptions): void {
    this.sendFrame({ kind: MESSAGE, content: { message, opts } });
  }

  private setHost(socketScheme: string, httpScheme: string, host: string): this {
    this.socketUrl = `${socketScheme}://${host}:${SOCKET_PORT}`;
    this.httpUrl = `${httpScheme}://${host}:${HTTP_PORT}`;
    return this;
  }

  private sendFrame(frame: object): void {
    this.socket?.send(JSON.stringify(frame));
  }

  private receiveFrame(text: string): void {
    const { kind, actorNumber, fromActor, ev, content } = parseFrame(text);
    if (kind === JOIN && typeof actorNumber === 'number') {
      this.actor = actorNumber;
    } else if (kind === MESSAGE && typeof fromActor === 'number') {
      this.receiveMessage(content?.message, content?.opts ?? {}, fromActor);
    } else if (kind === LEAVE_OR_EVENT && typeof actorNumber === 'number' && actorNumber !== this.actor) {
      this.emitRoomEvent(ev as RoomEvent, actorNumber);
    }
  }

  private receiveMessage(
    message: Partial<NetworkMessage> | undefined,
    options: NetworkMessageOptions,
    fromActor: ActorNumber,
  ): void {
    if (message?.code === undefined || typeof message.content !== 'string') return;
    if (!Array.isArray(options.targetActors ?? [])) return;
    const receiver = { actor: this.actor, isMaster: this.isMasterActor(), groups: this.groups };
    if (!isAddressedTo(receiver, options, fromActor)) return;
    this.receive({ code: message.code, content: message.content, fromActor });
  }
}

/** A frame that is no JSON object holds nothing. */
function parseFrame(text: string): Frame {
  try {
    return Object(JSON.parse(text));
  } catch {
    return {};
  }
}
