import type { ActorNumber } from '../scene/types';
import { InterestGroups, type NetworkMessageOptions, NetworkReceiverGroups } from './NetworkTransport';

interface Receiver {
  actor: ActorNumber;
  isMaster: boolean;
  groups: ReadonlySet<number>;
}

/** Whether a message is for a device, for services that broadcast every message to the whole room. */
export function isAddressedTo(
  { actor, isMaster, groups }: Receiver,
  { interestGroup, receivers, targetActors }: NetworkMessageOptions,
  fromActor: ActorNumber,
): boolean {
  if (interestGroup !== undefined && interestGroup !== null && !groups.has(interestGroup)) {
    if (interestGroup !== InterestGroups.MASTER_CLIENT || !isMaster) return false;
  }
  if (targetActors && !targetActors.includes(actor)) return false;
  return fromActor !== actor || (receivers ?? NetworkReceiverGroups.OTHERS) !== NetworkReceiverGroups.OTHERS;
}
