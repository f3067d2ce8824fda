import type { ActorNumber } from '../scene/types';
import type { NetworkTransport } from './NetworkTransport';

/** Whether this device's user may not edit the space. */
export function isVisitor(transport: NetworkTransport): boolean {
  return transport.members()?.get(transport.myActorNumber())?.isEditor === false;
}

/** The other editors or visitors in the room. */
export function otherMembers(transport: NetworkTransport, areEditors: boolean): ActorNumber[] {
  const me = transport.myActorNumber();
  return [...(transport.members() ?? [])]
    .filter(([actor, { isEditor }]) => actor !== me && isEditor === areEditors)
    .map(([actor]) => actor);
}
