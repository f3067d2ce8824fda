export const SimMessageCodes = {
  ACTION: 0,
  SYNC: 1,
} as const;
export type SimMessageCode = (typeof SimMessageCodes)[keyof typeof SimMessageCodes];

/** What the simulators of a room send one another. */
export interface SimMessage {
  code: SimMessageCode;
  /** A serializer's output. Untrusted when received, so only a deserializer may read it. */
  content: unknown;
  /** Unix time by the sender's clock. */
  timeSentMs: number;
  /** Counts the sender's messages. Set by a synchronizer that will hand the message back in the room's order. */
  seq?: number;
}
