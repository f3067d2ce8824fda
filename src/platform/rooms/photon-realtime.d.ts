/** The part of the library that is used here. */
declare module 'photon-realtime' {
  interface Actor {
    actorNr: number;
  }

  class LoadBalancingClient {
    static readonly State: Readonly<Record<'Error' | 'JoinedLobby' | 'Disconnected', number>>;
    constructor(protocol: number, applicationID: string, applicationVersion: string);
    connectToRegionMaster(region: string): boolean;
    isConnectedToMaster(): boolean | null;
    isInLobby(): boolean;
    joinRoom(name: string, options: { createIfNotExists: boolean }): boolean;
    leaveRoom(): void;
    disconnect(): void;
    isJoinedToRoom(): boolean;
    myActor(): Actor;
    myRoomMasterActorNr(): number;
    myRoomActors(): Record<string, Actor>;
    availableRooms(): Array<{ name: string }>;
    raiseEvent(code: number, data: unknown, options: object): void;
    changeGroups(remove: readonly number[] | null, add: readonly number[] | null): void;
    onActorJoin(actor: Actor): void;
    onActorLeave(actor: Actor): void;
    onJoinRoom(isCreatedByMe: boolean): void;
    onEvent(code: number, data: unknown, actor: number): void;
    onStateChange(state: number): void;
  }

  const Photon: {
    ConnectionProtocol: { Wss: number };
    LoadBalancing: { LoadBalancingClient: typeof LoadBalancingClient };
    PhotonPeer: { setWebSocketImpl(type: typeof WebSocket): void };
  };
  export default Photon;
}
