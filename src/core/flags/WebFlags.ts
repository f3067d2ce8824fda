import { settings } from '../config/settings';
import { makeFlag } from './makeFlag';

const isSecure = settings.service.startsWith('https:');
// The transport reads a leading "s" as "secure", so such a host name needs an explicit scheme.
const relayHost =
  !isSecure && /^s/i.test(settings.relayHost) ? `ws://${settings.relayHost}` : settings.relayHost;

/** Flags of live rooms, shared with the web app. */
export const WebFlags = {
  /** Rooms use the relay. Otherwise they use the external room service, which needs an app id. */
  enableRelayNetworkTransport: makeFlag(!settings.photonAppId),
  relayNetworkTransportIP: makeFlag(relayHost),
  useSecureRelayNetworkTransportIP: makeFlag(isSecure),
  /** Enables multiplayer: users in a space see each other and each other's edits. */
  useQuorvel: makeFlag(true),
};
