import type { Stamp } from '../scene/EditStamps';

export const SimMessageCodes = {
  ACTION: 0,
  SYNC: 1,
} as const;
export type SimMessageCode = (typeof SimMessageCodes)[keyof typeof SimMessageCodes];

/** A message exchanged between the simulators in a room. */
export interface SimMessage {
  code: SimMessageCode;
  /** A serializer's output. Untrusted when received, so only a deserializer may read it. */
  content: unknown;
  /** Unix time by the sender's clock. */
  timeSentMs: number;
  /** Per-sender sequence number. Set by a synchronizer that will echo the message back in room order. */
  seq?: number;
  /** Orders this message's writes among those of all devices. Absent if it writes nothing, and in old versions. */
  stamp?: Stamp;
}
