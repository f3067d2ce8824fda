import type { ActorNumber } from '../scene/types';
import { BufferedTransport } from './BufferedTransport';
import { isAddressedTo } from './isAddressedTo';
import {
  type MasterProtocol,
  MasterProtocols,
  type NetworkMessage,
  type NetworkMessageOptions,
  type NetworkTransport,
  RoomEvents,
  type RoomMembers,
} from './NetworkTransport';

class Room extends Map<ActorNumber, InMemoryNetworkTransport> {
  /** Actor numbers are not reused while the room exists. */
  lastActor: ActorNumber = 0;
}

const rooms = new Map<string, Room>();

/** Empties all in-memory rooms. */
export function clearRooms(): void {
  for (const room of rooms.values()) {
    for (const transport of room.values()) transport.leaveCurrentRoom();
  }
  rooms.clear();
}

/** A transport for layers in the same process. Messages are delivered synchronously. */
export class InMemoryNetworkTransport extends BufferedTransport implements NetworkTransport {
  private room: Room | null = null;
  private actor: ActorNumber = -1;
  private groups: ReadonlySet<number> = new Set();
  private isReady = false;
  /** Set before joining to be treated as a user who may not edit. */
  isVisitor = false;

  constructor(masterProtocol: MasterProtocol = MasterProtocols.Automatic) {
    super(masterProtocol);
  }

  async setup(): Promise<void> {
    this.isReady = true;
  }

  isSetup(): boolean {
    return this.isReady;
  }

  destroy(): void {
    this.leaveCurrentRoom();
    this.isReady = false;
  }

  async currentActors(): Promise<Set<ActorNumber>> {
    return new Set(this.room?.keys());
  }

  members(): RoomMembers | null {
    return new Map(
      Array.from(this.room ?? [], ([actor, { isVisitor }]) => [actor, { isEditor: !isVisitor }]),
    );
  }

  myActorNumber(): ActorNumber {
    return this.actor;
  }

  async createOrJoinRoom(name: string): Promise<boolean> {
    this.leaveCurrentRoom();
    let room = rooms.get(name);
    if (!room?.size) {
      room = new Room();
      rooms.set(name, room);
    }
    this.actor = ++room.lastActor;
    this.room = room;
    room.set(this.actor, this);
    for (const other of room.values()) {
      if (other !== this) other.emitRoomEvent(RoomEvents.ACTOR_JOINED, this.actor);
    }
    return room.size === 1;
  }

  async roomExists(name: string): Promise<boolean> {
    return (rooms.get(name)?.size ?? 0) > 0;
  }

  leaveCurrentRoom(): void {
    const { room, actor } = this;
    if (!room) return;
    room.delete(actor);
    this.room = null;
    this.actor = -1;
    for (const other of room.values()) other.emitRoomEvent(RoomEvents.ACTOR_LEFT, actor);
  }

  isInRoom(): boolean {
    return this.room !== null;
  }

  numPlayersInCurrentRoom(): number {
    return this.room?.size ?? 0;
  }

  setInterestGroup(groups: readonly number[]): void {
    this.groups = new Set(groups);
  }

  testDropRoomConnection(): void {
    this.leaveCurrentRoom();
  }

  testDropMasterConnection(): void {
    this.destroy();
  }

  protected isElectedMaster(): boolean {
    return this.room !== null && this.actor === Math.min(...this.room.keys());
  }

  protected send(message: NetworkMessage, options: NetworkMessageOptions): void {
    const fromActor = this.actor;
    const received = { ...message, fromActor, ...(this.isVisitor && { isFromVisitor: true }) };
    for (const [actor, transport] of this.room ?? []) {
      const receiver = { actor, isMaster: transport.isMasterActor(), groups: transport.groups };
      if (isAddressedTo(receiver, options, fromActor)) transport.receive({ ...received });
    }
  }
}
