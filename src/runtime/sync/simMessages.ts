import type { SimMessage } from '../simulation/SimMessage';
import { type NetworkMessage, NetworkMessageCodes } from './NetworkTransport';

export function encodeSimMessage(message: SimMessage): NetworkMessage {
  return { code: NetworkMessageCodes.SIM_MESSAGE, content: JSON.stringify(message) };
}

/** Returns null for malformed content. */
export function decodeSimMessage({ code, content }: NetworkMessage): SimMessage | null {
  if (code !== NetworkMessageCodes.SIM_MESSAGE) {
    throw new Error('Trying to decode a non-sim network message as a sim message!');
  }
  try {
    const message = JSON.parse(content);
    return typeof message?.code === 'number' && typeof message.timeSentMs === 'number' ? message : null;
  } catch {
    return null;
  }
}
