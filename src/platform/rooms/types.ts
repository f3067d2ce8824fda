/** "lobby": rooms can be joined. "other": in transition, or in a room. */
export type RoomClientState = 'lobby' | 'disconnected' | 'error' | 'other';

export interface RoomClientListener {
  onActorJoined(actor: number): void;
  onActorLeft(actor: number): void;
  onJoinedRoom(isCreatedByMe: boolean): void;
  onEvent(code: number, data: unknown, fromActor: number): void;
  onStateChanged(state: RoomClientState): void;
}

interface RaiseOptions {
  interestGroup?: number | null;
  receivers?: number | null;
  targetActors?: readonly number[];
}

/** A connection to the room service. Results are reported as state changes. */
export interface RoomClient {
  connectToMaster(region: string): void;
  isConnectedToMaster(): boolean;
  isInLobby(): boolean;
  /** Creates the room when it does not exist. */
  joinRoom(name: string): void;
  leaveRoom(): void;
  disconnect(): void;
  isInRoom(): boolean;
  myActorNumber(): number;
  masterActorNumber(): number;
  /** Everyone in the room. */
  actors(): number[];
  /** The names of the rooms that the lobby shows. */
  availableRooms(): string[];
  raiseEvent(code: number, data: string, options: RaiseOptions): void;
  changeGroups(remove: readonly number[], add: readonly number[]): void;
}

/** A third-party room service that needs no server of our own. */
export interface Rooms {
  open(listener: RoomClientListener): Promise<RoomClient>;
}
