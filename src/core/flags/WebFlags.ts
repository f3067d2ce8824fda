import { settings } from '../config/settings';
import { makeFlag } from './makeFlag';

/** Flags of live rooms, shared with the web app. */
export const WebFlags = {
  /** Rooms meet on the relay. Without it they meet at the outside room service, which needs an id of its own. */
  enableRelayNetworkTransport: makeFlag(!settings.photonAppId),
  relayNetworkTransportIP: makeFlag(settings.relayHost),
  useSecureRelayNetworkTransportIP: makeFlag(settings.service.startsWith('https:')),
  /** People in one space see each other and what everyone changes. */
  useQuorvel: makeFlag(true),
};
