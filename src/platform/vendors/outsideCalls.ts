import { Journal } from '../journal/Journal';

export interface OutsideCall {
  timestamp: number;
  service: string;
  operation: string;
  details: unknown[];
}

const journal = new Journal<OutsideCall>(200);

/** Local log of calls to third-party services missing from this build, shown in the debug overlay. */
export const outsideCalls = {
  /** Returns a logger for one service. Never pass keys or users' addresses as details. */
  of:
    (service: string) =>
    (operation: string, ...details: unknown[]): void =>
      journal.add({ timestamp: Date.now(), service, operation, details }),
  /** Recent calls, oldest first. */
  recent: () => journal.entries(),
};
