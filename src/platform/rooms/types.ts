/** "lobby": rooms can be joined. "other": on the way from one to the next, or in a room. */
export type RoomClientState = 'lobby' | 'disconnected' | 'error' | 'other';

export interface RoomClientListener {
  onActorJoined(actor: number): void;
  onActorLeft(actor: number): void;
  onJoinedRoom(isCreatedByMe: boolean): void;
  onEvent(code: number, data: unknown, fromActor: number): void;
  onStateChanged(state: RoomClientState): void;
}

export interface RaiseOptions {
  interestGroup?: number | null;
  receivers?: number | null;
  targetActors?: readonly number[];
}

/** This device's connection to the room service. What it is asked to do shows in its later states. */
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

/** The outside service whose rooms need no server of our own. */
export interface Rooms {
  open(listener: RoomClientListener): Promise<RoomClient>;
}
