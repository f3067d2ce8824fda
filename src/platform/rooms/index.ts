import type { Rooms } from './types';

const APPLICATION_VERSION = '1.0';

export const rooms: Rooms = {
  async open(listener) {
    const applicationID = process.env.EXPO_PUBLIC_PHOTON_APP_ID;
    if (!applicationID) throw new Error('This build has no application id for the room service');

    const { default: photon } = await import('photon-realtime');
    const { LoadBalancingClient } = photon.LoadBalancing;
    const { State } = LoadBalancingClient;
    photon.PhotonPeer.setWebSocketImpl(WebSocket);

    const client = new LoadBalancingClient(photon.ConnectionProtocol.Wss, applicationID, APPLICATION_VERSION);
    client.onActorJoin = ({ actorNr }) => listener.onActorJoined(actorNr);
    client.onActorLeave = ({ actorNr }) => listener.onActorLeft(actorNr);
    client.onJoinRoom = (isCreatedByMe) => listener.onJoinedRoom(isCreatedByMe);
    client.onEvent = (code, data, actor) => listener.onEvent(code, data, actor);
    client.onStateChange = (state) => {
      if (state === State.JoinedLobby) listener.onStateChanged('lobby');
      else if (state === State.Disconnected) listener.onStateChanged('disconnected');
      else listener.onStateChanged(state === State.Error ? 'error' : 'other');
    };

    return {
      connectToMaster: (region) => void client.connectToRegionMaster(region),
      isConnectedToMaster: () => Boolean(client.isConnectedToMaster()),
      isInLobby: () => client.isInLobby(),
      joinRoom: (name) => void client.joinRoom(name, { createIfNotExists: true }),
      leaveRoom: () => client.leaveRoom(),
      disconnect: () => client.disconnect(),
      isInRoom: () => client.isJoinedToRoom(),
      myActorNumber: () => client.myActor().actorNr,
      masterActorNumber: () => client.myRoomMasterActorNr(),
      actors: () => Object.keys(client.myRoomActors()).map(Number),
      availableRooms: () => client.availableRooms().map(({ name }) => name),
      raiseEvent: (code, data, options) => client.raiseEvent(code, data, options),
      changeGroups: (remove, add) => client.changeGroups(nullIfEmpty(remove), nullIfEmpty(add)),
    };
  },
};

/** The service treats an empty array as all groups, and null as none. */
function nullIfEmpty(groups: readonly number[]): readonly number[] | null {
  return groups.length > 0 ? groups : null;
}
