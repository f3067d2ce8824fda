import { settings } from '../config/settings';
import { makeFlag } from './makeFlag';

const isSecure = settings.service.startsWith('https:');
// The transport reads a leading "s" as "secure", so such a host name needs an explicit scheme.
const relayAddress =
  !isSecure && /^s/i.test(settings.relayHost) ? `ws://${settings.relayHost}` : settings.relayHost;

/** Flags of live rooms, shared with the web app. */
export const WebFlags = {
  /** Rooms use the relay. Otherwise they use the external room service, which needs an app id. */
  enableRelayNetworkTransport: makeFlag(!settings.photonAppId),
  relayNetworkTransportIP: makeFlag(relayAddress),
  useSecureRelayNetworkTransportIP: makeFlag(isSecure),
  /** Users in one space see each other and what everyone changes. */
  useQuorvel: makeFlag(true),
};
