import type { ActorNumber } from '../scene/types';

export const NetworkMessageCodes = {
  GENERIC: 0,
  /** A joining device requests the scene from a member. */
  STATE_REQUEST: 1,
  /** The response: the key under which a snapshot of the scene is stored. */
  STATE_RESPONSE: 2,
  /** A `SimMessage` as JSON. */
  SIM_MESSAGE: 3,
  /** An editor has stored the scene. */
  SCENE_STORED: 4,
} as const;
export type NetworkMessageCode = (typeof NetworkMessageCodes)[keyof typeof NetworkMessageCodes];

export const NetworkReceiverGroups = {
  OTHERS: 0,
  ALL: 1,
  MASTER_CLIENT: 2,
} as const;
type NetworkReceiverGroup = (typeof NetworkReceiverGroups)[keyof typeof NetworkReceiverGroups];

export const InterestGroups = { MASTER_CLIENT: 2 } as const;

/** How a device determines whether it is the master of its room. */
export const MasterProtocols = {
  NotMaster: 0,
  Master: 1,
  /** The room decides. */
  Automatic: 2,
} as const;
export type MasterProtocol = (typeof MasterProtocols)[keyof typeof MasterProtocols];

export const RoomEvents = {
  ACTOR_JOINED: 'ACTOR_JOINED',
  ACTOR_LEFT: 'ACTOR_LEFT',
} as const;
export type RoomEvent = keyof typeof RoomEvents;

/**
 * Whether a device is in the room that it has joined. It returns to a lost room by itself, also after it has been refused
 * for some time.
 */
export type ConnectionState = 'connected' | 'lost' | 'refused';

export interface NetworkMessage {
  code: NetworkMessageCode;
  content: string;
}

export interface ReceivedNetworkMessage extends NetworkMessage {
  fromActor: ActorNumber;
  /** True if the room service identifies editors and the sender is not one. */
  isFromVisitor?: boolean;
}

/** The actors in a room, each with whether it may edit the space. */
export type RoomMembers = ReadonlyMap<ActorNumber, { isEditor: boolean }>;

/** A message's recipients. By default, everyone else in the room. */
export interface NetworkMessageOptions {
  interestGroup?: number | null;
  receivers?: NetworkReceiverGroup | null;
  targetActors?: readonly ActorNumber[];
}

/** This device's connection to the rooms of one service. It is in one room at a time. */
export interface NetworkTransport {
  /** Resolves when rooms can be joined. */
  setup(): Promise<void>;
  isSetup(): boolean;
  destroy(): void;
  on(event: RoomEvent, handler: (actor: ActorNumber) => void): void;
  /**
   * Subscribes to losing the room and to returning to it, with a new actor number. To this device, a lost room is one
   * that all others have left.
   */
  onConnectionChange(listener: (state: ConnectionState) => void): void;
  /** All actors in the room, including this device. */
  currentActors(): Promise<Set<ActorNumber>>;
  /** Kept up to date by room events, this device included. Null if the room service does not list its members. */
  members(): RoomMembers | null;
  /** -1 when not in a room. */
  myActorNumber(): ActorNumber;
  /** Can change while the device is in its room, so do not cache it. */
  isMasterActor(): boolean;
  /** Resolves when this device is in the room. */
  createOrJoinRoom(room: string): Promise<boolean>;
  roomExists(room: string): Promise<boolean>;
  leaveCurrentRoom(): void;
  isInRoom(): boolean;
  numPlayersInCurrentRoom(): number;
  setInterestGroup(groups: readonly number[]): void;
  /** Queues a message until `sendEnqueuedMessages` is called. */
  enqueueMessage(message: NetworkMessage, options: NetworkMessageOptions): void;
  sendEnqueuedMessages(): void;
  /** The messages received since the last call, in order. The array is reused after the next call. */
  receiveBufferedMessages(): readonly ReceivedNetworkMessage[];
  /** Called for every received message, right after it has been buffered. */
  setOnMessage(handler: (message: ReceivedNetworkMessage) => void): void;
  /** Simulates losing the room. */
  testDropRoomConnection(): void;
  /** Simulates losing the connection to the service. */
  testDropMasterConnection(): void;
}
