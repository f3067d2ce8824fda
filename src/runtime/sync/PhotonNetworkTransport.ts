import { rooms } from '#/platform/rooms';
import type { RoomClient, RoomClientState } from '#/platform/rooms/types';
import { pollUntil } from '../http/promises';
import type { ActorNumber } from '../scene/types';
import { BufferedTransport } from './BufferedTransport';
import {
  InterestGroups,
  type NetworkMessage,
  type NetworkMessageCode,
  type NetworkMessageOptions,
  type NetworkTransport,
  RoomEvents,
  type RoomMembers,
} from './NetworkTransport';

const REGION = 'USW';

const POLLING_MS = 100;
/** The service responds within about half a minute, or not at all. */
const POLLING_ATTEMPTS = 300;

/** Without a network, the client fails immediately on every connection attempt. */
const RECONNECT_DELAY_MS = 1000;

/** A transport over Photon, which also routes the messages. Reconnects after a lost connection. */
export class PhotonNetworkTransport extends BufferedTransport implements NetworkTransport {
  private client: RoomClient | null = null;
  private clientState: RoomClientState = 'other';
  private isDestroyed = false;
  /** The room to rejoin after a lost connection. */
  private desiredRoom: string | null = null;
  private isCreatedByMe = false;
  private lastReconnectMs = 0;
  private reconnectTimer: ReturnType<typeof setTimeout> | null = null;
  /** The others in the room, to be reported as departed when the room is lost. */
  private readonly others = new Set<ActorNumber>();
  private hasLostRoom = false;

  async setup(): Promise<void> {
    this.client = await rooms.open({
      onActorJoined: (actor) => {
        this.others.add(actor);
        this.emitRoomEvent(RoomEvents.ACTOR_JOINED, actor);
      },
      onActorLeft: (actor) => {
        this.others.delete(actor);
        this.emitRoomEvent(RoomEvents.ACTOR_LEFT, actor);
      },
      onJoinedRoom: (isCreatedByMe) => {
        this.isCreatedByMe = isCreatedByMe;
        for (const actor of this.client?.actors() ?? []) {
          if (actor !== this.myActorNumber()) this.others.add(actor);
        }
        if (this.isMasterActor()) this.setInterestGroup([InterestGroups.MASTER_CLIENT]);
        if (!this.hasLostRoom) return;
        this.hasLostRoom = false;
        this.emitConnectionChange('connected');
      },
      onEvent: (code, data, fromActor) =>
        this.receive({ code: code as NetworkMessageCode, content: String(data), fromActor }),
      onStateChanged: (state) => {
        this.clientState = state;
        if (this.isLost()) this.loseRoom();
        this.scheduleReconnect();
      },
    });
    this.client.connectToMaster(REGION);
    await this.wait(() => this.isDestroyed || this.isSetup());
  }

  isSetup(): boolean {
    const { client } = this;
    return client ? client.isConnectedToMaster() && client.isInLobby() : false;
  }

  destroy(): void {
    this.desiredRoom = null;
    this.isDestroyed = true;
    this.client?.disconnect();
  }

  async currentActors(): Promise<Set<ActorNumber>> {
    return new Set(this.client?.actors());
  }

  /** Photon has no access to our accounts, so every member counts as an editor. */
  members(): RoomMembers {
    return new Map(this.client?.actors().map((actor) => [actor, { isEditor: true }]));
  }

  myActorNumber(): ActorNumber {
    return this.client?.myActorNumber() ?? -1;
  }

  /** Resolves to whether this device created the room. */
  async createOrJoinRoom(room: string): Promise<boolean> {
    this.client?.joinRoom(room);
    await this.wait(() => this.isDestroyed || this.isInRoom());
    if (this.isDestroyed) return false;
    this.desiredRoom = room;
    return this.isCreatedByMe;
  }

  async roomExists(room: string): Promise<boolean> {
    return this.client?.availableRooms().includes(room) ?? false;
  }

  leaveCurrentRoom(): void {
    this.desiredRoom = null;
    this.client?.leaveRoom();
  }

  isInRoom(): boolean {
    return this.client?.isInRoom() ?? false;
  }

  numPlayersInCurrentRoom(): number {
    return this.client?.isInRoom() ? this.client.actors().length : 0;
  }

  setInterestGroup(groups: readonly number[]): void {
    this.client?.changeGroups([], groups);
  }

  testDropRoomConnection(): void {
    this.client?.leaveRoom();
  }

  testDropMasterConnection(): void {
    this.client?.disconnect();
  }

  protected isElectedMaster(): boolean {
    return this.isInRoom() && this.client?.masterActorNumber() === this.myActorNumber();
  }

  protected send({ code, content }: NetworkMessage, options: NetworkMessageOptions): void {
    this.client?.raiseEvent(code, content, options);
  }

  private async wait(predicate: () => boolean): Promise<void> {
    await pollUntil(predicate, 'No response from the room service', POLLING_MS, POLLING_ATTEMPTS);
  }

  private scheduleReconnect(): void {
    if (this.reconnectTimer !== null || !this.isLost()) return;
    const elapsed = Date.now() - this.lastReconnectMs;
    // Negative after the clock has been set back.
    const delay = elapsed < 0 ? RECONNECT_DELAY_MS : Math.max(0, RECONNECT_DELAY_MS - elapsed);
    this.reconnectTimer = setTimeout(() => {
      this.reconnectTimer = null;
      if (this.isLost()) this.reconnect();
    }, delay);
  }

  private loseRoom(): void {
    if (this.hasLostRoom) return;
    this.hasLostRoom = true;
    for (const actor of this.others) this.emitRoomEvent(RoomEvents.ACTOR_LEFT, actor);
    this.others.clear();
    this.emitConnectionChange('lost');
  }

  private isLost(): boolean {
    return this.desiredRoom !== null && !this.isDestroyed && this.clientState !== 'other';
  }

  private reconnect(): void {
    this.lastReconnectMs = Date.now();
    console.log('Attempting to reconnect');
    if (!this.isSetup()) {
      console.log('Reconnecting to master server');
      this.client?.connectToMaster(REGION);
    } else if (!this.isInRoom() && this.desiredRoom !== null) {
      console.log('Reconnecting to room');
      this.client?.joinRoom(this.desiredRoom);
    }
  }
}
